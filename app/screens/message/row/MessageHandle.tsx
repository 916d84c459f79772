import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { Touchable } from '@/ui/Touchable';

import { describeMessage } from '../describeMessage';
import type { MessageHost } from '../MessageHost';
import { findSubstitute } from './Bubble';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; host: MessageHost; onPress?: () => void; onLongPress?: () => void };

/**
 * The message as a whole, for the keyboard and for screen readers. It lies behind the message's parts, not around them:
 * what can be pressed inside would otherwise be out of their reach.
 */
export function MessageHandle({ facts, host, onPress, onLongPress }: Props) {
  const menu = i18n.t('Message_actions');
  return (
    <Touchable
      disabled={!onPress}
      accessibilityLabel={describeMessage(facts.message, host, findSubstitute(facts))}
      // Without these a phone would touch the message in its place, which does something else.
      onAccessibilityTap={onPress}
      accessibilityActions={
        onPress && [
          // An iPhone would offer it once more, by this name.
          ...(device.isIOS ? [] : [{ name: 'activate', label: onPress === onLongPress ? menu : undefined }]),
          ...(onLongPress ? [{ name: 'longpress', label: menu }] : []),
        ]
      }
      onAccessibilityAction={({ nativeEvent: { actionName } }) =>
        (actionName === 'longpress' ? onLongPress : onPress)?.()
      }
      onPress={onPress}
      style={styles.area}
    />
  );
}

const styles = StyleSheet.create({
  area: { ...StyleSheet.absoluteFill, pointerEvents: 'none', outlineOffset: -2 },
});
