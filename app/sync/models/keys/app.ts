// All of the app that a device is run by.
export { bindOperations } from '@/client/operations';
export { getDatabase } from '@/database';
export { AppEventEmitter } from '@/lib/appEvents';
export { Cancelled } from '@/lib/cancelled';
export { E2E_PRIVATE_KEY, E2E_PUBLIC_KEY, E2E_RANDOM_PASSWORD_KEY } from '@/lib/storageKeys';
export { networkFailure } from '@/platform/failure';
export * as onePage from '@/platform/onePage';
export { Refusal } from '@/platform/refusal';
export * as secretStore from '@/platform/secretStore';
export { store, watch } from '@/store';
export { encryptionDecodeKey, encryptionSet, encryptionStop } from '@/store/actions/encryption';
export { loginSuccess, logout, setUser } from '@/store/actions/login';
export { unsubscribeRoom } from '@/store/actions/room';
export { roomsRequest } from '@/store/actions/rooms';
export { addSettings } from '@/store/actions/settings';
export { APP, APP_STATE } from '@/store/actionTypes';
export { tellLogin } from '@/sync/awaitLogin';
export { getContext, setContext } from '@/sync/context';
export { decryptRSA, importPrivateKey } from '@/sync/encryption/cipher';
export { getEncryption } from '@/sync/encryption/Encryption';
export { encryptionWatcher } from '@/sync/encryption/encryptionWatcher';
export {
  changePassword,
  confirmPassword,
  forgetGeneratedPassword,
  startEncryption,
} from '@/sync/encryption/ownKeys';
export { decodePrivateKey } from '@/sync/encryption/password';
export { editMessage, followRoom, resendMessage, sendMessage } from '@/sync/messages';
export { atWork } from '@/sync/messages/deliver';
export { failUnfinished, sendUnfinished } from '@/sync/messages/unfinished';
export { roomsWatcher } from '@/sync/rooms/roomsWatcher';
export { removeRoom } from '@/sync/rooms/storeRooms';
export { forgetServer, forgetSession } from '@/sync/session/forgetServer';
export { giveDataTo, openDataFor } from '@/sync/session/personalData';
export { storeSession } from '@/sync/session/storedSession';
