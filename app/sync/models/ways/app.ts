// All of the app that a page is run by.
export { getDatabase } from '@/database';
export { AppEventEmitter } from '@/lib/appEvents';
export { Cancelled } from '@/lib/cancelled';
export { networkFailure } from '@/platform/failure';
export { files } from '@/platform/files';
export { Refusal } from '@/platform/refusal';
export { store } from '@/store';
export { connectSuccess, disconnect } from '@/store/actions/connect';
export { loginSuccess, logout, setUser } from '@/store/actions/login';
export { selectServerRequest } from '@/store/actions/server';
export { shareSelectServer, shareSetUser } from '@/store/actions/share';
export { APP, APP_STATE } from '@/store/actionTypes';
export { tellLogin } from '@/sync/awaitLogin';
export { getContext, isCurrent, setContext } from '@/sync/context';
export { sendTextToRooms } from '@/sync/groupSend/groupSend';
export { deleteLocalMessage, resendMessage, sendMessage } from '@/sync/messages';
export { atWork } from '@/sync/messages/deliver';
export { storeMessages } from '@/sync/messages/storeMessages';
export { failUnfinished, followOtherPages, sendUnfinished } from '@/sync/messages/unfinished';
export { forgetServer, forgetSession } from '@/sync/session/forgetServer';
export { leaveServer } from '@/sync/session/openServer';
export { giveDataTo, openDataFor } from '@/sync/session/personalData';
export { readStoredUser, readUserId, storeSession } from '@/sync/session/storedSession';
export {
  cancelUpload,
  endArrived,
  failUnlessSent,
  isUploadActive,
  removeLeftFiles,
  removeUpload,
  retryUpload,
  sendFileMessage,
} from '@/sync/uploads';
export { wantLogin } from '@/sync/session/wantedLogin';
