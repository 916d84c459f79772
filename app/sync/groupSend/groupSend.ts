import { logError } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import { inOrder } from '@/platform/inOrder';

import type { ServerContext } from '../context';
import { sendMessage } from '../messages';
import { uploadThrough } from '../uploads/uploadThrough';

export type GroupSendRoom = {
  rid: string;
  name: string;
  /** The kind of list it was chosen from. */
  t: 'd' | 'teams' | 'channels';
};

type GroupSendState = {
  /** Rooms that are done with, by outcome. */
  successCount: number;
  failed: GroupSendRoom[];
  /** Of the upload to the next one, in whole per cent. */
  progress: number;
};

/** One thing on its way to many rooms. */
export type GroupSend = {
  read(): GroupSendState;
  subscribe(listener: () => void): () => void;
  /** Breaks off what is under way and leaves out the rooms that still wait. */
  stop(): void;
  /** Answers at the end which rooms did not get it. */
  finished: Promise<GroupSendRoom[]>;
};

/** Answers whether the server took it. */
type Delivery = { done: Promise<boolean>; cancel?: () => void };

/** Sends to one room after another; a refusal doesn't keep it from the rest. */
function sendInTurn(
  rooms: GroupSendRoom[],
  deliver: (rid: string, setPercent: (percent: number) => void) => Delivery,
): GroupSend {
  let state: GroupSendState = { successCount: 0, failed: [], progress: 0 };
  let delivery: Delivery | undefined;
  let isStopped = false;
  const listeners = new Set<() => void>();
  const update = (change: Partial<GroupSendState>) => {
    state = { ...state, ...change };
    listeners.forEach((listener) => listener());
  };

  async function sendTo(rid: string): Promise<boolean> {
    try {
      delivery = deliver(rid, (progress) => update({ progress }));
      return await delivery.done;
    } catch (error) {
      if (!isStopped) logError(error);
      return false;
    }
  }

  async function run() {
    for (const room of rooms) {
      const isSent = await sendTo(room.rid);
      if (isStopped) break;
      const { successCount, failed } = state;
      update(isSent ? { successCount: successCount + 1 } : { failed: [...failed, room] });
    }
    return state.failed;
  }
  const finished = run();

  return {
    finished,
    read: () => state,
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    stop() {
      isStopped = true;
      delivery?.cancel?.();
    },
  };
}

/** Each room has the text from the start. Should the app end meanwhile, it can be sent again there. */
export function sendTextToRooms(context: ServerContext, rooms: GroupSendRoom[], msg: string): GroupSend {
  const whenDue = inOrder();
  const send = async (rid: string) => {
    try {
      return await sendMessage(context, { rid, msg }, undefined, whenDue);
    } catch (error) {
      logError(error);
      return false;
    }
  };
  const sent = new Map(rooms.map(({ rid }) => [rid, send(rid)]));
  return sendInTurn(rooms, (rid) => ({ done: sent.get(rid)! }));
}

export const sendFileToRooms = (
  context: ServerContext,
  rooms: GroupSendRoom[],
  file: KeptFile,
  description?: string,
) =>
  sendInTurn(rooms, (rid, setPercent) => {
    const { done, cancel } = uploadThrough(context, { rid, file, description }, setPercent);
    return { done: done.then(() => true), cancel };
  });
