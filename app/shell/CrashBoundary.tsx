/*
 * Catches what is thrown while the children are drawn and shows a screen with a restart button in
 * their place. React first asks for the new state, which switches `render` to that screen, and
 * then hands over the error to be logged and reported through `onCrash`. Errors in event handlers
 * or in promises don't come through here.
 */
import { Component, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { system } from '@/platform/system';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { sharedStyles } from '@/ui/sharedStyles';

type Props = { children: ReactNode; onCrash: () => void };

/** Turns a crash while drawing into a screen with a way out, in place of an empty window. */
export class CrashBoundary extends Component<Props, { crashed: boolean }> {
  /**
   * Nothing sets it back to false: the children return only with a restart or a fresh mount.
   */
  state = { crashed: false };

  /**
   * Runs during rendering, so it may only derive state; side effects belong in
   * `componentDidCatch`.
   */
  static getDerivedStateFromError() {
    return { crashed: true };
  }

  componentDidCatch(error: unknown) {
    logError(error);
    this.props.onCrash();
  }

  render() {
    return this.state.crashed ? <CrashScreen /> : this.props.children;
  }
}

/**
 * A function of its own because a class can't call hooks such as `useColors`. The boundary draws
 * it itself, so a crash in here would go past it to the next boundary above.
 */
function CrashScreen() {
  const colors = useColors();
  return (
    <View testID="crash-view" style={[styles.container, { backgroundColor: colors.backgroundColor }]}>
      <Text style={[sharedStyles.textSemibold, styles.title, { color: colors.titleText }]}>
        {i18n.t('Crash_title')}
      </Text>
      <Text style={[sharedStyles.textRegular, styles.text, { color: colors.bodyText }]}>
        {i18n.t('Crash_description')}
      </Text>
      <Button title={i18n.t('Restart_app')} onPress={() => system.restartApp()} testID="crash-view-restart" />
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, justifyContent: 'center', alignItems: 'center', padding: 32 },
  title: { fontSize: 20, marginBottom: 12 },
  text: { fontSize: 16, lineHeight: 24, textAlign: 'center', marginBottom: 32 },
});
