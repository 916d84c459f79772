/*
 * Shows a one-line warning above content that may be stale, and draws nothing while the connection
 * is there and no failure is given. Being offline outranks a failure: it decides the text, the
 * action's label and what a press does, so these three must keep following `isOffline` together.
 */
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { useIsOffline } from './useIsOffline';
import { useOfflineText, useRestartOffer } from './useOfflineText';

type Props = { failure?: string; onRetry: () => void };

/** Says why what stands below may be out of date. */
export function StatusStrip({ failure, onRetry }: Props) {
  const { bannerBackground, bodyText, auxiliaryText, tintColor } = useColors();
  const isOffline = useIsOffline();
  const offlineText = useOfflineText();
  const restart = useRestartOffer();
  if (!isOffline && !failure) return null;
  // Can be undefined when offline without a restart on offer. The strip then shows its text alone
  // and is disabled. With a failure while connected, a press calls `onRetry`.
  const act = isOffline ? restart : onRetry;
  return (
    <Touchable
      onPress={act}
      disabled={!act}
      accessibilityLiveRegion="polite"
      style={[styles.strip, { backgroundColor: bannerBackground }]}
      testID="status-strip"
    >
      <CustomIcon name="warning" size={16} color={auxiliaryText} />
      <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.text, { color: bodyText }]}>
        {isOffline ? offlineText : failure}
      </Text>
      {act ? (
        <Text style={[sharedStyles.textMedium, styles.action, { color: tintColor }]}>
          {i18n.t(isOffline ? 'Restart_app' : 'Try_again')}
        </Text>
      ) : null}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  strip: { height: 44, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, outlineOffset: -2 },
  text: { flex: 1, fontSize: 14, marginHorizontal: 8 },
  action: { fontSize: 14 },
});
