import { memo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';

import { StatusGlyph } from './StatusGlyph';

type Props = {
  /** The room's, or "discussion". */
  type?: string;
  size?: number;
  isGroupChat?: boolean;
  /** The other one's presence, in a conversation between two. */
  status?: string;
  teamMain?: boolean | null;
  style?: StyleProp<TextStyle>;
};

const GLYPHS = new Map<string, GlyphName>([
  ['discussion', 'discussions'],
  ['c', 'channel-public'],
  ['d', 'message'],
  ['l', 'omnichannel'],
]);

function findGlyph(type: string, teamMain: Props['teamMain']): GlyphName {
  if (teamMain) return type === 'p' ? 'teams-private' : 'teams';
  return GLYPHS.get(type) ?? 'channel-private';
}

/** Tells what kind of room a title names, or whether the person it names is there. */
export const RoomTypeGlyph = memo(function RoomTypeGlyph({
  type,
  size = 16,
  isGroupChat,
  status,
  teamMain,
  style,
}: Props) {
  const { titleText } = useColors();
  if (!type) return null;
  if (type === 'd' && !isGroupChat) {
    return <StatusGlyph status={status} size={size} style={[styles.glyph, style]} />;
  }
  return (
    <CustomIcon
      name={findGlyph(type, teamMain)}
      size={size}
      color={titleText}
      style={[styles.glyph, style]}
    />
  );
});

const styles = StyleSheet.create({ glyph: { marginEnd: 4 } });
