import { Text, type ColorValue, type TextProps } from 'react-native';

import { layoutDirection } from '@/platform/layoutDirection';
import table from '@/static/fonts/custom.json';
import type { GlyphName } from './GlyphName';

export type { GlyphName };

const FAMILY = 'custom';
const codes = new Map(table.icons.map(({ properties }) => [properties.name, properties.code]));

/** Glyphs that point along the line, and so the other way where lines run from right to left. */
const DIRECTED = new Set<GlyphName>(['arrow-back', 'backspace', 'chevron-right', 'logout', 'send']);

/** What the app's root gives to `useFonts` before it draws any icon. */
export const iconFont = { [FAMILY]: require('@/static/fonts/custom.ttf') as number };

export interface CustomIconProps extends Omit<TextProps, 'children'> {
  name: GlyphName;
  size: number;
  color?: ColorValue;
}

/** One glyph of the icon font. Screen readers pass over it unless it has an `accessibilityLabel`. */
export function CustomIcon({ name, size, color, style, ...props }: CustomIconProps) {
  const code = codes.get(name);
  if (code === undefined) return null;
  const labelled = Boolean(props.accessibilityLabel ?? props['aria-label']);
  return (
    <Text
      allowFontScaling={false}
      selectable={false}
      aria-hidden={!labelled}
      role={labelled ? 'img' : undefined}
      {...props}
      style={[
        { fontSize: size, lineHeight: size, color },
        DIRECTED.has(name) && layoutDirection.isRTL() && mirrored,
        style,
        glyphStyle,
      ]}
    >
      {String.fromCodePoint(code)}
    </Text>
  );
}

const mirrored = { transform: [{ scaleX: -1 }] };
const glyphStyle = { fontFamily: FAMILY, fontWeight: 'normal', fontStyle: 'normal' } as const;

/** Whether the font holds a glyph of exactly this name: for names that come from data. */
CustomIcon.hasIcon = (name: string): name is GlyphName => codes.has(name);
