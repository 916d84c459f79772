// All of the app that stands below its screens. It starts as it does for its users.
import '@/shell/start';

/**
 * `requireActual` passes over a mock registered for this path, while the re-exports below come as
 * Jest's registry has them, mocked where a mock is set up. The type argument is needed because the
 * path is only a string to the compiler. Though written first, this line runs after the modules
 * re-exported below have loaded, and those after the start module, because a module's imports and
 * re-exports are evaluated in order before its own body.
 */
export const { handleOpen } =
  jest.requireActual<typeof import('@/sync/links/handleOpen')>('@/sync/links/handleOpen');
export { DatabaseManager, getDatabase } from '@/database';
export { default as i18n, deviceLanguage, isRTL } from '@/i18n';
export { AppEventEmitter } from '@/lib/appEvents';
export { NavigationService } from '@/navigation/NavigationService';
export { files } from '@/platform/files';
export { store } from '@/store';
export {
  appInit,
  appStart,
  ROOT_INSIDE,
  ROOT_LOADING,
  ROOT_NEW_SERVER,
  ROOT_OUTSIDE,
} from '@/store/actions/app';
export { deepLinkingOpen } from '@/store/actions/deepLinking';
export { loginRequest, logout, registerRequest } from '@/store/actions/login';
export { selectServerRequest, serverInitAdd, serverRequest } from '@/store/actions/server';
export { APP_STATE } from '@/store/actionTypes';
export { isLocked } from '@/store/selectors';
export { getContext } from '@/sync/context';
export { sendMessage } from '@/sync/messages';
export { changePasscode, checkHasPasscode, saveScreenLock } from '@/sync/screenLock/localAuthentication';
export { hasPasscode, isPasscode, resetAttempts } from '@/sync/screenLock/passcode';
export { giveUpLogin, logIn, wantLogin } from '@/sync/session/wantedLogin';
export { finishLogout } from '@/sync/session/forgetServer';
export { expectAnswer, finishOAuth } from '@/sync/session/webSignIn';
export { findServerRecord, readUserId } from '@/sync/session/storedSession';
