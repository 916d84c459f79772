/*
 * Draws the platform's spinner in a theme colour with a spoken label. The caller's props are
 * spread last, so a `style` passed in replaces the whole style here, the padding and the
 * `absolute` cover included.
 */
import { ActivityIndicator, type ActivityIndicatorProps, StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

type Props = ActivityIndicatorProps & {
  /** Covers its parent. */
  absolute?: boolean;
};

export function LoadingIndicator({ absolute, ...props }: Props) {
  const { auxiliaryText } = useColors();
  return (
    <ActivityIndicator
      color={auxiliaryText}
      accessibilityLabel={i18n.t('Please_wait')}
      style={[styles.indicator, absolute && styles.absolute]}
      {...props}
    />
  );
}

const styles = StyleSheet.create({
  indicator: { flex: 1, padding: 16 },
  absolute: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
