import type { StreamMessage } from '@/client/types';
import { AppEventEmitter } from '@/lib/appEvents';
import { debounce } from '@/lib/debounce';
import { logError } from '@/lib/log';
import { getSenderName, type RoomType } from '@/lib/rooms';
import { readIdentified } from '@/lib/shapes';
import { store } from '@/store';
import { subscribeRoom, unsubscribeRoom } from '@/store/actions/room';
import { addUserTyping, clearUserTyping, removeUserTyping } from '@/store/actions/usersTyping';
import { getRoomInFront, isRoomInFront } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { loadLatestMessages } from './history';
import { loadUntilThere, type OnLoad, STORE_AGAIN_AFTER } from './loadUntilThere';
import type { Deletion } from './MessageNews';
import { noteSeen, readMessages } from './readMessages';
import { follow, type Happening, type Standing } from './roomKnowledge';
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
      const state = store.getState();
      if (getRoomInFront(state)?.rid !== rid || typeof name !== 'string') return;
      if (name === getSenderName(state.login.user, state.settings)) return;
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

type Options = {
  /** For a room that is not the user's. */
  t?: RoomType;
  onLoad?: OnLoad;
};

/**
 * Keeps the stored messages of an open room in step with the server until it is stopped, and the room read while its user
 * has it before them. It also loads what was written while nobody listened. With `load` the user asks for it anew, with
 * `read` it is marked as read at once, or as soon as they look.
 */
export function followRoom(
  context: ServerContext,
  rid: string,
  { t, onLoad }: Options = {},
): { stop(): void; load(): void; read(): void } {
  const { client } = context;
  const typing = followTyping(rid);
  let isInFront = false;
  let isUnread = false;
  const read = () => {
    // What nobody sees stays unread, else they would hear of it on no device.
    isUnread = !isInFront;
    if (isInFront) void readMessages(context, rid);
  };
  const markRead = debounce(read, READ_AFTER);
  /** The room or a thread of it. */
  let isAnyInFront = false;
  const lookAround = () => {
    const state = store.getState();
    const hadAny = isAnyInFront;
    isAnyInFront = getRoomInFront(state)?.rid === rid;
    if (hadAny && !isAnyInFront) typing.clear();
    const wasInFront = isInFront;
    isInFront = isRoomInFront(state, rid);
    if (!isInFront || wasInFront) return;
    void noteSeen(context, rid);
    if (isUnread) markRead();
  };
  lookAround();
  const stopWatching = store.subscribe(lookAround);
  let burst: MessagePayload[] = [];
  let deleted: Deletion[] = [];
  let storedAt = -Infinity;
  let timer: Timer | undefined;
  let isFollowing = true;
  let standing: Standing = { state: 'behind', hasNews: false };
  let loads = 0;
  let nextLoad: Timer | undefined;

  const isHeard = () => isFollowing && isCurrent(context);

  function note(happening: Happening) {
    if (!isHeard()) return;
    const { next, ...then } = follow(standing, happening);
    standing = then;
    if (next === 'read') markRead();
    if (!next || next === 'read') return;
    clearTimeout(nextLoad);
    if (next === 'load') void load();
    else nextLoad = setTimeout(() => note('asked'), STORE_AGAIN_AFTER);
  }

  async function load() {
    const number = ++loads;
    // What is told from now on may say that it has been deleted since.
    if (timer) void storeBurst();
    const isWanted = () => isHeard() && number === loads;
    const isLoaded = await loadUntilThere(
      context,
      `room ${rid}`,
      () => loadLatestMessages(context, { rid, t }),
      { isWanted, onLoad },
    );
    if (isLoaded !== undefined) note(isLoaded ? 'loaded' : 'refused');
  }

  function tell(error: unknown) {
    logError(error);
    if (isHeard()) onLoad?.(error);
  }

  function handleLoss(error: unknown) {
    tell(error);
    note('lost');
  }

  async function storeBurst() {
    const [update, remove] = [burst, deleted];
    [burst, deleted] = [[], []];
    clearTimeout(timer);
    timer = undefined;
    storedAt = performance.now();
    try {
      await storeMessages(context, rid, { update, remove });
      if (update.length) note('heard');
    } catch (error) {
      handleLoss(error);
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
    deleted.push(...(readIdentified(args) ?? []));
    // A single one goes at once. Of hundreds, each would hold up what the user writes meanwhile.
    timer ??= setTimeout(storeBurst, Math.max(0, storedAt + BURST - performance.now()));
  }

  const listen = (stream: string, handle: (event: string, args: unknown[]) => void) =>
    client.onStreamData(stream, (message) => {
      const { eventName, args = [] } = (message as StreamMessage).fields ?? {};
      if (eventName && isHeard()) handle(eventName, args);
    });

  const listeners = [
    listen('stream-room-messages', (_event, [message]) => handleMessage(message as MessagePayload)),
    listen('stream-notify-room', handleNotice),
    client.onStreamData('close', () => {
      note('cut off');
      if (isHeard()) typing.clear();
    }),
  ];
  const retryKey = setInterval(() => {
    if (isHeard() && store.getState().app.foreground) void getEncryption(context).retryWaiting(rid);
  }, RETRY_KEY_EVERY);
  const reconnect = () => note('reconnected');
  AppEventEmitter.on('LOGGED_IN', reconnect);
  // With the user's part in it goes all that was stored of it. Whoever may still look into it sees it anew.
  const stopWatchingRoom = context.database.get('subscriptions').experimentalSubscribe((changes) => {
    if (changes.some(({ record, type }) => type === 'destroyed' && record.id === rid)) note('asked');
  });
  if (store.getState().login.isAuthenticated) note('asked');
  const subscriptions = client.subscribeRoom(rid);
  subscriptions
    .then(([messages]) => (messages.refusal ? tell(messages.refusal) : note('asked')))
    .catch(() => {});
  store.dispatch(subscribeRoom(rid));

  return {
    load: () => note('asked'),
    read,
    stop() {
      if (!isFollowing) return;
      isFollowing = false;
      listeners.forEach((listener) => listener.stop());
      AppEventEmitter.off('LOGGED_IN', reconnect);
      stopWatchingRoom();
      subscriptions.then((all) => all.forEach((each) => void each.unsubscribe())).catch(() => {});
      clearTimeout(timer);
      // New messages are asked for again, but until then nobody is to find what was deleted.
      if (deleted.length) void storeMessages(context, rid, { remove: deleted }).catch(logError);
      clearTimeout(nextLoad);
      clearInterval(retryKey);
      markRead.stop();
      stopWatching();
      typing.clear();
      store.dispatch(unsubscribeRoom(rid));
    },
  };
}
