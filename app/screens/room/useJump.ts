import { useNavigation } from '@react-navigation/native';
import { type RefObject, useEffect, useRef, useState } from 'react';

import { logError } from '@/lib/log';
import { id as readId } from '@/lib/shapes';
import { showFailure } from '@/lib/showFailure';
import { useLatest } from '@/lib/useLatest';
import type { ScreenProps } from '@/navigation/types';
import { isCurrent, type ServerContext } from '@/sync/context';
import {
  fetchSingleMessage,
  findInPlace,
  getMessageById,
  getThreadById,
  getThreadMessageById,
  getThreadName,
} from '@/sync/messages';
import { goRoom, type RoomParams } from '@/sync/rooms/goRoom';
import { getRoomSummary } from '@/sync/rooms/lookups';

import type { RoomMessageListHandle } from './list/RoomMessageList';

type Place = { rid: string; tmid?: string };

/** Where a message belongs, by what is stored or else by what the server says. */
async function findPlace(context: ServerContext, id: string): Promise<Place> {
  const message = await getMessageById(context, id);
  if (message) return { rid: message.subscription.id!, tmid: message.tmid ?? undefined };
  const head = await getThreadById(context, id);
  if (head) return { rid: head.subscription.id! };
  const reply = await getThreadMessageById(context, id);
  if (reply) return { rid: reply.subscription.id!, tmid: reply.rid };
  const { rid, tmid } = await fetchSingleMessage(context, id);
  return { rid, tmid };
}

type Options = {
  context: ServerContext;
  params: RoomParams & { rid: string };
  list: RefObject<RoomMessageListHandle | null>;
  push: (params: RoomParams) => void;
  /** An agent looks at a visitor who waits, or who did until a moment ago. */
  isBeforeVisitor: boolean;
};

/** Goes to a message, wherever it stands. */
export function useJump({ context, params, list, push, isBeforeVisitor }: Options) {
  const { rid, tmid, jumpToMessageId } = params;
  const navigation = useNavigation<ScreenProps<'RoomView'>['navigation']>();
  const [isSearching, setSearching] = useState(false);
  // What the visitor wrote last can be read meanwhile, and whoever takes them need not wait until the message is found.
  if (isSearching && isBeforeVisitor) setSearching(false);

  /** What the user waits for now, if they still do. */
  const awaited = useRef<object>(undefined);

  const jump = async (id: string, own: object) => {
    const isAwaited = () => isCurrent(context) && awaited.current === own;
    const place = await findPlace(context, id);
    if (!isAwaited()) return;
    const isHere = place.rid === rid && (tmid ? place.tmid === tmid || id === tmid : !place.tmid);
    if (isHere) {
      const message = await findInPlace(context, id, { rid, tmid });
      if (message && isAwaited()) await list.current?.jumpTo(message);
    } else if (place.rid === rid && place.tmid) {
      const name = await getThreadName(context, rid, place.tmid, id);
      if (!isAwaited()) return;
      push({ rid, tmid: place.tmid, name, t: 'thread', room: params.room, jumpToMessageId: id });
    } else {
      const item = await getRoomSummary(context, place.rid);
      if (!isAwaited()) return;
      await goRoom({
        item,
        navigationMethod: (_route, params) => push(params),
        jumpToMessageId: id,
      });
    }
  };

  const endWait = () => {
    awaited.current = undefined;
    setSearching(false);
  };

  // What became of the visitor stands below the messages.
  const tellRef = useLatest(isBeforeVisitor ? logError : showFailure);
  const jumpToMessage = (id: string) => {
    const own = {};
    awaited.current = own;
    setSearching(true);
    const ifAwaited = (act: () => void) => awaited.current === own && act();
    jump(id, own)
      .catch((error) => ifAwaited(() => tellRef.current(error)))
      .finally(() => ifAwaited(endWait));
  };

  const jumpRef = useLatest(jumpToMessage);
  useEffect(() => {
    if (!jumpToMessageId) return;
    // Links and notifications may name anything.
    const id = readId(jumpToMessageId);
    if (id) jumpRef.current(id);
    // Asked for again, the same message is gone to again.
    navigation.setParams({ jumpToMessageId: undefined });
  }, [navigation, jumpRef, jumpToMessageId]);

  return { jumpToMessage, isSearching, endWait };
}
