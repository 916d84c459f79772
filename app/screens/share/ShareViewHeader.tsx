/*
 * Builds the one line in a preview's header that names the target, with a glyph for its kind. A
 * thread goes before its room in both glyph and name. The thread's name comes from what the route
 * passed along, or else from the row in the local database, which is watched so that the title can
 * follow it.
 */
import { Q } from '@nozbe/watermelondb';
import { StyleSheet, Text } from 'react-native';

import { useQuery } from '@/database';
import i18n from '@/i18n';
import { getRoomTitle, isGroupChat, makeThreadName } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import type { ShareParams } from './types';

type Props = Pick<ShareParams, 'room' | 'thread'>;

/**
 * The order matters: a discussion has a room type of its own, so a room with a `prid` and type `c`
 * must give `discussions`. Types not named here count as private channels.
 */
function findGlyph({ room, thread }: Props): GlyphName {
  if (thread) return 'threads';
  if (room.prid) return 'discussions';
  if (room.t === 'd') return isGroupChat(room) ? 'team' : 'mention';
  if (room.t === 'l') return 'omnichannel';
  return room.t === 'c' ? 'channel-public' : 'channel-private';
}

/** With more, the room's name would not fit in. */
const LARGEST_TEXT = 1.5;

/** Says where the files go. */
export function ShareViewHeader({ room, thread }: Props) {
  const { previewTintColor: color } = useColors();
  const settings = useAppSelector((state) => state.settings);
  const { username } = useAppSelector(getUserSelector);
  const threads = getContext()?.database.get('threads');
  // Hooks must run on every render, so without a thread or a database the query is left out, not
  // the call.
  const { rows } = useQuery(thread && threads?.query(Q.where('id', thread.id)));
  // While neither the route nor the database yields a name, the general word stands in.
  const threadName = makeThreadName(thread ?? {}) ?? makeThreadName(rows?.[0] ?? {}) ?? i18n.t('Thread');
  const name = thread ? threadName : getRoomTitle(room, settings, username);
  return (
    <Text
      numberOfLines={1}
      maxFontSizeMultiplier={LARGEST_TEXT}
      style={[sharedStyles.textRegular, styles.title, { color }]}
    >
      {i18n.t('Sending_to')} <CustomIcon name={findGlyph({ room, thread })} size={16} color={color} />{' '}
      <Text style={sharedStyles.textSemibold}>{name}</Text>
    </Text>
  );
}

const styles = StyleSheet.create({ title: { fontSize: 16 } });
