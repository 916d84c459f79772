/*
 * Draws the heading that the keypad and the waiting screen share: an icon, a title and a subtitle,
 * centred in a scroll view, with the caller's children beneath. A change of text reaches a screen
 * reader by two routes: the live regions on both texts, and on iOS an effect that announces them.
 */
import { type ReactNode, useEffect } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';

import { announce } from '@/platform/announce';
import { device } from '@/platform/device';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

type Props = { title: string; subtitle?: string; children?: ReactNode };

/** A passcode screen from its lock down to the line under the title. */
export function PasscodeFrame({ title, subtitle, children }: Props) {
  const { passcodeBackground, passcodeLockIcon, passcodePrimary, passcodeSecondary } = useColors();
  // It may change while the reader is on the keys. iOS knows no live regions.
  useEffect(() => {
    // An absent or empty subtitle is filtered out, so the title is then read alone, with no comma
    // after it.
    if (device.isIOS) announce([title, subtitle].filter(Boolean).join(', '));
  }, [title, subtitle]);
  return (
    <ScrollView
      style={{ backgroundColor: passcodeBackground }}
      contentContainerStyle={styles.container}
      alwaysBounceVertical={false}
    >
      <CustomIcon name="auth" size={40} color={passcodeLockIcon} style={styles.icon} />
      <Text
        accessibilityRole="header"
        accessibilityLiveRegion="polite"
        style={[sharedStyles.textRegular, styles.title, { color: passcodePrimary }]}
      >
        {title}
      </Text>
      <Text
        accessibilityLiveRegion="polite"
        style={[sharedStyles.textMedium, styles.subtitle, { color: passcodeSecondary }]}
      >
        {subtitle}
      </Text>
      {children}
    </ScrollView>
  );
}

/**
 * With flexGrow the content is centred in a tall window and can still scroll in a low one. The
 * subtitle's minHeight equals its lineHeight, so an empty one keeps its place and the keys don't
 * jump when text appears.
 */
const styles = StyleSheet.create({
  container: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  icon: { marginVertical: 16 },
  title: { fontSize: 22, lineHeight: 30, textAlign: 'center' },
  subtitle: { fontSize: 16, lineHeight: 32, minHeight: 32, paddingHorizontal: 16, textAlign: 'center' },
});
