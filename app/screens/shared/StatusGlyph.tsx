/*
 * Draws a presence status as an icon in its matching colour. A status that is absent or not known
 * here is drawn as offline, so whatever text the server sends ends in a valid icon.
 */
import type { StyleProp, TextStyle } from 'react-native';

import { STATUS_COLORS } from '@/theme';
import { CustomIcon, type CustomIconProps } from '@/ui/CustomIcon';

type Props = Omit<CustomIconProps, 'name' | 'size' | 'color' | 'style'> & {
  /** As the server sent it. */
  status?: string;
  size?: number;
  style?: StyleProp<TextStyle>;
};

/**
 * Name and colour both derive from the status, so both must exist. `Object.hasOwn` keeps out
 * inherited keys such as "constructor".
 */
const isKnown = (status: string): status is keyof typeof STATUS_COLORS =>
  Object.hasOwn(STATUS_COLORS, status) && CustomIcon.hasIcon(`status-${status}`);

/** The coloured mark of someone's presence. */
export function StatusGlyph({ status = 'offline', size = 32, style, ...props }: Props) {
  const shown = isKnown(status) ? status : 'offline';
  return (
    <CustomIcon
      {...props}
      name={`status-${shown}`}
      size={size}
      color={STATUS_COLORS[shown]}
      style={[{ width: size, height: size, textAlignVertical: 'center' }, style]}
    />
  );
}
