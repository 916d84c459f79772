import { AppEventEmitter } from '@/lib/appEvents';
import { debounce } from '@/lib/debounce';
import { logError } from '@/lib/log';
import { getSenderName } from '@/lib/rooms';
import { store } from '@/store';
import { subscribeRoom, unsubscribeRoom } from '@/store/actions/room';
import { addUserTyping, clearUserTyping, removeUserTyping } from '@/store/actions/usersTyping';

import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { loadLatestMessages } from './history';
import { readMessages } from './readMessages';
import { storeMessages } from './storeMessages';
import type { MessagePayload } from './types';

/**
 * However many messages arrive, the screen changes only so often. What is sent and taken back at once is never shown.
 */
const BURST = 600;
const READ_AFTER = 300;
/** Whoever is cut off while typing can't say that they stopped. */
const TYPING_LIMIT = 15_000;
/** Nobody tells when a member who holds the room's key comes back. */
const RETRY_KEY_EVERY = 10_000;

type StreamMessage = { msg?: string; fields?: { eventName?: string; args?: unknown[] } };
type Timer = ReturnType<typeof setTimeout>;

/** Notices who types in a room. */
function followTyping(rid: string) {
  const timers = new Map<string, Timer>();

  function end(name: string) {
    clearTimeout(timers.get(name));
    timers.delete(name);
    store.dispatch(removeUserTyping(name));
  }

  return {
    handle([name, isTyping]: unknown[]) {
      const { room, login, settings } = store.getState();
      if (room.rooms[0] !== rid || typeof name !== 'string') return;
      if (name === getSenderName(login.user, settings)) return;
      if (!isTyping) return end(name);
      clearTimeout(timers.get(name));
      timers.set(
        name,
        setTimeout(() => end(name), TYPING_LIMIT),
      );
      store.dispatch(addUserTyping(name));
    },
    clear() {
      timers.forEach(clearTimeout);
      timers.clear();
      store.dispatch(clearUserTyping());
    },
  };
}

/**
 * Keeps the stored messages of an open room in step with the server, and the room read, until it is stopped. It also loads
 * what was written while nobody listened. `onLoss` hears why something could not be stored: it comes again when the room is
 * next brought up to date.
 */
export function followRoom(
  context: ServerContext,
  rid: string,
  onLoss?: (error: unknown) => void,
): { stop(): void } {
  const { client } = context;
  const typing = followTyping(rid);
  const isInFront = () => store.getState().app.foreground;
  let isUnseen = false;
  const markRead = debounce(() => {
    // Else nobody would hear of it, on no device.
    isUnseen = !isInFront();
    if (!isUnseen) void readMessages(context, rid);
  }, READ_AFTER);
  const stopWatching = store.subscribe(() => isUnseen && isInFront() && markRead());
  let burst: MessagePayload[] = [];
  let timer: Timer | undefined;
  let isFollowing = true;

  const isHeard = () => isFollowing && isCurrent(context);

  function tellLoss(error: unknown) {
    logError(error);
    if (isHeard()) onLoss?.(error);
  }

  async function storeBurst() {
    const update = burst;
    burst = [];
    timer = undefined;
    try {
      await storeMessages(context, rid, { update });
      if (isHeard()) markRead();
    } catch (error) {
      tellLoss(error);
    }
  }

  function handleMessage(message: MessagePayload | undefined) {
    if (message?.rid !== rid) return;
    burst.push(message);
    timer ??= setTimeout(storeBurst, BURST);
  }

  function handleNotice(event: string, args: unknown[]) {
    if (event === `${rid}/typing`) typing.handle(args);
    if (event !== `${rid}/deleteMessage`) return;
    const remove = args.filter((each): each is { _id: string } => !!(each as { _id?: string } | null)?._id);
    storeMessages(context, rid, { remove }).catch(tellLoss);
  }

  /** Answers whether it is done. Reported where it fails; the next connection tries again. */
  const catchUp = async () =>
    isHeard() &&
    loadLatestMessages(context, { rid }).then(
      () => true,
      () => false,
    );

  /** The user sees what was written meanwhile, as if it came live. */
  async function reconnect() {
    if ((await catchUp()) && isHeard()) markRead();
  }

  const listen = (stream: string, handle: (event: string, args: unknown[]) => void) =>
    client.onStreamData(stream, (message) => {
      const { eventName, args = [] } = (message as StreamMessage).fields ?? {};
      if (eventName && isHeard()) handle(eventName, args);
    });

  const listeners = [
    listen('stream-room-messages', (_event, [message]) => handleMessage(message as MessagePayload)),
    listen('stream-notify-room', handleNotice),
    client.onStreamData('close', () => isHeard() && typing.clear()),
  ];
  const retryKey = setInterval(() => {
    if (isHeard() && isInFront()) void getEncryption(context).retryWaiting(rid);
  }, RETRY_KEY_EVERY);
  AppEventEmitter.on('connected', reconnect);
  const subscriptions = client.subscribeRoom(rid);
  subscriptions
    .then(([messages]) => {
      if (!messages.refusal) return catchUp();
      tellLoss(messages.refusal);
    })
    .catch(() => {});
  store.dispatch(subscribeRoom(rid));

  return {
    stop() {
      if (!isFollowing) return;
      isFollowing = false;
      listeners.forEach((listener) => listener.stop());
      AppEventEmitter.off('connected', reconnect);
      subscriptions.then((all) => all.forEach((each) => void each.unsubscribe())).catch(() => {});
      clearTimeout(timer);
      clearInterval(retryKey);
      markRead.stop();
      stopWatching();
      typing.clear();
      store.dispatch(unsubscribeRoom(rid));
    },
  };
}
