/*
 * Derives the union of the app's actions from the return types of their creators, so that an
 * action's shape is written down only once, in its creator. The imports are of types alone and
 * vanish when compiled, so this module loads none of the others. A new module of creators has to
 * be added both to the imports and to the union, or the store's typed `dispatch` refuses its
 * actions.
 */
import type { APP_STATE } from '../actionTypes';
import type * as activeUsers from './activeUsers';
import type * as app from './app';
import type * as connect from './connect';
import type * as createChannel from './createChannel';
import type * as createDiscussion from './createDiscussion';
import type * as customEmojis from './customEmojis';
import type * as deepLinking from './deepLinking';
import type * as encryption from './encryption';
import type * as inquiry from './inquiry';
import type * as inviteLinks from './inviteLinks';
import type * as login from './login';
import type * as messages from './messages';
import type * as permissions from './permissions';
import type * as preferences from './preferences';
import type * as roles from './roles';
import type * as room from './room';
import type * as rooms from './rooms';
import type * as selectedUsers from './selectedUsers';
import type * as server from './server';
import type * as settings from './settings';
import type * as share from './share';
import type * as unread from './unread';
import type * as usersTyping from './usersTyping';
import type * as verifyCode from './verifyCode';

/**
 * Maps each export of a module to what it returns, then joins the results by indexing with all
 * keys. For `app`, `appReady` gives `{ type: 'APP_READY' }`, while `ROOT_INSIDE` is no function,
 * gives never and so drops out of the union. `never[]` lets creators with parameters of whatever
 * type match; `unknown[]` would turn away those that ask for something narrower.
 */
type ActionOf<Creators> = {
  [Name in keyof Creators]: Creators[Name] extends (...args: never[]) => infer Action ? Action : never;
}[keyof Creators];

/** Everything that can be dispatched. The app-state actions come from the store itself. */
export type AppAction =
  | ActionOf<typeof activeUsers>
  | ActionOf<typeof app>
  | ActionOf<typeof connect>
  | ActionOf<typeof createChannel>
  | ActionOf<typeof createDiscussion>
  | ActionOf<typeof customEmojis>
  | ActionOf<typeof deepLinking>
  | ActionOf<typeof encryption>
  | ActionOf<typeof inquiry>
  | ActionOf<typeof inviteLinks>
  | ActionOf<typeof login>
  | ActionOf<typeof messages>
  | ActionOf<typeof permissions>
  | ActionOf<typeof preferences>
  | ActionOf<typeof roles>
  | ActionOf<typeof room>
  | ActionOf<typeof rooms>
  | ActionOf<typeof selectedUsers>
  | ActionOf<typeof server>
  | ActionOf<typeof settings>
  | ActionOf<typeof share>
  | ActionOf<typeof unread>
  | ActionOf<typeof usersTyping>
  | ActionOf<typeof verifyCode>
  | { type: (typeof APP_STATE)[keyof typeof APP_STATE] };
