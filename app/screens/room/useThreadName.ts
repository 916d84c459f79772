import { useEffect } from 'react';

import { useLatest } from '@/lib/useLatest';
import { getContext } from '@/sync/context';
import { findThreadTitle } from '@/sync/messages';
import type { RoomParams } from '@/sync/rooms/goRoom';

import { useThreadHead } from './list/useThreadHead';

const COLUMNS = ['msg', 't', 'e2e', 'attachments'];

/** Keeps the name of an open thread as its first message has it, also when that is changed or deleted. */
export function useThreadName({ rid, tmid, name }: RoomParams, rename: (name: string) => void) {
  const context = getContext();
  const head = useThreadHead(context, { rid, tmid }, COLUMNS);
  const title = context && tmid ? findThreadTitle(context, tmid, head) : undefined;
  const renameRef = useLatest(rename);
  useEffect(() => {
    if (title && title !== name) renameRef.current(title);
  }, [title, name, renameRef]);
}
