/*
 * Gathers the app's watcher sagas in one list and starts them from a single root saga, which a
 * store runs once. The watchers share nothing here but that start.
 */
import { spawn } from 'typed-redux-saga';

import { conversationWatcher } from '@/sync/desk/conversationWatcher';
import { inquiryWatcher } from '@/sync/desk/inquiryWatcher';
import { encryptionWatcher } from '@/sync/encryption/encryptionWatcher';
import { deepLinkingWatcher } from '@/sync/links/deepLinkingWatcher';
import { broadcastWatcher } from '@/sync/messages/broadcastWatcher';
import { typingWatcher } from '@/sync/messages/typingWatcher';
import { createChannelWatcher } from '@/sync/rooms/createChannelWatcher';
import { createDiscussionWatcher } from '@/sync/rooms/createDiscussionWatcher';
import { inviteWatcher } from '@/sync/rooms/inviteWatcher';
import { removalWatcher } from '@/sync/rooms/removalWatcher';
import { roomsWatcher } from '@/sync/rooms/roomsWatcher';
import { loginFailureWatcher } from '@/sync/session/loginFailureWatcher';
import { loginWatcher } from '@/sync/session/loginWatcher';
import { logoutWatcher } from '@/sync/session/logoutWatcher';
import { selectServerWatcher } from '@/sync/session/selectServerWatcher';
import { verifyCodeWatcher } from '@/sync/session/verifyCodeWatcher';

import { appStateWatcher } from './appStateWatcher';
import { initWatcher } from './initWatcher';

/**
 * They start in this order, and a watcher that is not in the list is not started by the root.
 */
const WATCHERS = [
  initWatcher,
  loginWatcher,
  loginFailureWatcher,
  logoutWatcher,
  selectServerWatcher,
  roomsWatcher,
  removalWatcher,
  createChannelWatcher,
  createDiscussionWatcher,
  typingWatcher,
  broadcastWatcher,
  appStateWatcher,
  verifyCodeWatcher,
  deepLinkingWatcher,
  inviteWatcher,
  encryptionWatcher,
  inquiryWatcher,
  conversationWatcher,
];

/** Starts every watcher of the app; each lives as long as the app, whatever happens to another. */
export function* rootWatcher() {
  // `spawn` detaches the watcher: an error that ends it reaches neither this saga nor the other
  // watchers, as it would with `fork`, and nothing here starts it again. Nor does it block, so the
  // loop runs through the list at once and this saga ends while the watchers go on.
  for (const watcher of WATCHERS) yield* spawn(watcher);
}
