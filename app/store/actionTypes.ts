/**
 * Builds the type strings by which reducers and sagas tell actions apart. A topic's prefix and its
 * suffixes go through `createGroup`, which gives an object with one string for each suffix, typed
 * as exact literals so that a check of `type` narrows an action. Types without a topic stand as
 * plain constants at the end.
 */
const REQUEST_TYPES = ['REQUEST', 'SUCCESS', 'FAILURE'] as const;

/**
 * The same joining as at run time, done by the compiler: `Group<'APP', 'INIT'>` is `{ readonly
 * INIT: 'APP_INIT' }`.
 */
type Group<Prefix extends string, Suffix extends string> = {
  readonly [Key in Suffix]: `${Prefix}_${Key}`;
};

/** The action types of one topic, by suffix: `ROOMS.SET_SEARCH` is "ROOMS_SET_SEARCH". */
function createGroup<Prefix extends string>(prefix: Prefix): Group<Prefix, (typeof REQUEST_TYPES)[number]>;
/**
 * A list that is passed replaces the three request types, so a group that wants them as well has
 * to spread them into it.
 */
function createGroup<Prefix extends string, Suffix extends string>(
  prefix: Prefix,
  suffixes: readonly Suffix[],
): Group<Prefix, Suffix>;
/**
 * Callers see only the two signatures above. They carry the literal types, which
 * `Object.fromEntries` loses: to the compiler its result has just string keys.
 */
function createGroup(prefix: string, suffixes: readonly string[] = REQUEST_TYPES) {
  return Object.fromEntries(suffixes.map((suffix) => [suffix, `${prefix}_${suffix}`]));
}

/**
 * `LOGIN.REQUEST` is "LOGIN_REQUEST" and `LOGIN.REGISTER_REQUEST` is "LOGIN_REGISTER_REQUEST".
 */
export const LOGIN = createGroup('LOGIN', [
  ...REQUEST_TYPES,
  'REGISTER_REQUEST',
  'CANCEL',
  'LEFT',
  'SET_SERVICES',
  'SET_LOCAL_AUTHENTICATED',
]);
/**
 * Without the spread there is no `VERIFYCODE.REQUEST`; its request is `REQUEST_CODE`,
 * "VERIFYCODE_REQUEST_CODE".
 */
export const VERIFYCODE = createGroup('VERIFYCODE', [
  'REQUEST_CODE',
  'REQUEST_CODE_SUCCESS',
  'REQUEST_CODE_FAILURE',
]);
export const SHARE = createGroup('SHARE', ['SELECT_SERVER', 'SET_USER', 'SET_SETTINGS']);
export const UNREAD = createGroup('UNREAD', ['UPDATE']);
export const USER = createGroup('USER', ['SET', 'DELETE_USER']);
export const ROOMS = createGroup('ROOMS', [
  ...REQUEST_TYPES,
  'REFRESH',
  'SET_SEARCH',
  'SET_TAB_SELECTE_INDEX',
  'CLOSE_SERVER_DROPDOWN',
  'TOGGLE_SERVER_DROPDOWN',
  'CLOSE_SORT_DROPDOWN',
  'OPEN_SEARCH_HEADER',
  'CLOSE_SEARCH_HEADER',
]);
export const ROOM = createGroup('ROOM', [
  'SUBSCRIBE',
  'UNSUBSCRIBE',
  'IN_FRONT',
  'LEAVE',
  'DELETE',
  'REMOVED',
  'CLOSE',
  'FORWARD',
  'RETURN',
  'USER_TYPING',
]);
export const INQUIRY = createGroup('INQUIRY', [
  ...REQUEST_TYPES,
  'SET_ENABLED',
  'RESET',
  'QUEUE_ADD',
  'QUEUE_UPDATE',
  'QUEUE_REMOVE',
]);
export const APP = createGroup('APP', ['START', 'READY', 'INIT', 'INIT_LOCAL_SETTINGS', 'SET_MASTER_DETAIL']);
export const MESSAGES = createGroup('MESSAGES', ['REPLY_BROADCAST']);
export const CREATE_CHANNEL = createGroup('CREATE_CHANNEL');
export const CREATE_DISCUSSION = createGroup('CREATE_DISCUSSION');
export const SELECTED_USERS = createGroup('SELECTED_USERS', [
  'ADD_USER',
  'REMOVE_USER',
  'RESET',
  'SET_LOADING',
]);
/**
 * Two sets of request, success and failure live side by side: "SERVER_REQUEST" is another action
 * than "SERVER_SELECT_REQUEST".
 */
export const SERVER = createGroup('SERVER', [
  ...REQUEST_TYPES,
  'SELECT_SUCCESS',
  'SELECT_REQUEST',
  'SELECT_FAILURE',
  'INIT_ADD',
  'FINISH_ADD',
]);
/**
 * The prefix differs from the constant's name: `METEOR.REQUEST` is "METEOR_CONNECT_REQUEST", which
 * is what a log of actions shows.
 */
export const METEOR = createGroup('METEOR_CONNECT', [...REQUEST_TYPES, 'DISCONNECT']);
export const DEEP_LINKING = createGroup('DEEP_LINKING', ['OPEN']);
export const SORT_PREFERENCES = createGroup('SORT_PREFERENCES', ['SET_ALL']);
export const USERS_TYPING = createGroup('USERS_TYPING', ['ADD', 'REMOVE', 'CLEAR']);
export const INVITE_LINKS = createGroup('INVITE_LINKS', [
  'SET_TOKEN',
  'SET_PARAMS',
  'SET_INVITE',
  'CREATE',
  'CLEAR',
  ...REQUEST_TYPES,
]);
export const SETTINGS = createGroup('SETTINGS', ['CLEAR', 'ADD', 'UPDATE']);
export const APP_STATE = createGroup('APP_STATE', ['FOREGROUND', 'BACKGROUND']);
export const ENCRYPTION = createGroup('ENCRYPTION', ['INIT', 'STOP', 'DECODE_KEY', 'SET', 'SET_BANNER']);
export const PERMISSIONS = createGroup('PERMISSIONS', ['SET', 'UPDATE']);
export const ROLES = createGroup('ROLES', ['SET', 'UPDATE', 'REMOVE']);

// `as const` keeps the literal type in the actions built with these.
export const LOGOUT = 'LOGOUT' as const;
export const TOGGLE_CRASH_REPORT = 'TOGGLE_CRASH_REPORT' as const;
export const TOGGLE_ANALYTICS_EVENTS = 'TOGGLE_ANALYTICS_EVENTS' as const;
export const SET_CUSTOM_EMOJIS = 'SET_CUSTOM_EMOJIS' as const;
export const SET_ACTIVE_USERS = 'SET_ACTIVE_USERS' as const;
export const CLEAR_ACTIVE_USERS = 'CLEAR_ACTIVE_USERS' as const;
