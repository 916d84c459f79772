/*
 * Draws the names after "@" and "#". Each is looked up with findNamed in lists from the markdown
 * context: a name that is found gets its colour and may be pressed if navToRoomInfo is there, and
 * one that is not stays plain text as written. What the parser took beyond the name follows as
 * ordinary text.
 */
import { Text } from 'react-native';

import { events, logEvent } from '@/lib/log';
import { usePerson } from '@/screens/shared/usePerson';
import { sharedStyles } from '@/ui/sharedStyles';

import { useBubbleColors } from '../bubbleColors';
import { findNamed } from './findNamed';
import { useMarkdown } from './MarkdownContext';

const EVERYBODY = ['all', 'here'];

/** What was written on to the name. It stands apart from the words that follow, which may change. */
const Rest = ({ text }: { text?: string }) => (text ? <Text>{text}</Text> : null);

/** A user's name after "@". */
export function Mention({ name }: { name: string }) {
  const { mentionText } = useBubbleColors();
  const { mentions, navToRoomInfo } = useMarkdown();

  // These words go before users of the same name. "here看" gives "here" with the rest "看", while
  // "allen" is not "all", since a letter of the same word follows.
  const everybody = findNamed(name, EVERYBODY, (one) => one);
  const user = everybody ? undefined : findNamed(name, mentions, ({ username }) => username);
  // Hooks must run in the same order on each render, so this one stands before the early return
  // and takes undefined when there is no user.
  const person = usePerson(user?.found);
  if (!everybody && !user) return <Text>{`@${name}`}</Text>;

  const label = everybody ? everybody.found : person?.name || person?.username;
  const rid = user?.found._id;
  const openUser = () => {
    logEvent(events.ROOM_MENTION_GO_USER_INFO);
    if (rid) navToRoomInfo?.({ t: 'd', rid });
  };
  return (
    <>
      <Text
        onPress={rid && navToRoomInfo ? openUser : undefined}
        style={[sharedStyles.textSemibold, { color: mentionText }]}
      >
        {`@${label}`}
      </Text>
      <Rest text={(everybody ?? user)?.rest} />
    </>
  );
}

/** A room's name after "#". */
export function Hashtag({ name }: { name: string }) {
  const { hashtagText } = useBubbleColors();
  const { channels, navToRoomInfo } = useMarkdown();

  const room = findNamed(name, channels, (channel) => channel.name);
  if (!room) return <Text>{`#${name}`}</Text>;
  return (
    <>
      <Text
        onPress={navToRoomInfo && (() => navToRoomInfo({ t: 'c', rid: room.found._id }))}
        style={[sharedStyles.textSemibold, { color: hashtagText }]}
      >
        {`#${room.found.name}`}
      </Text>
      <Rest text={room.rest} />
    </>
  );
}
