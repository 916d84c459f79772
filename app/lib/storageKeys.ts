// Keys of the encrypted preference store.

/** With "-" and a server's address: who is logged in there, with the token to go on. */
export const LOGIN_KEY = 'ZN_LOGIN_KEY';
/**
 * Where earlier releases kept it: with "-" and a server's address the user's id, with "-" and that id the token. Servers
 * choose the ids, so any of them could reach another's login. What is left there only moves to its new place.
 */
export const FORMER_LOGIN_KEY = 'ZN_TOKEN_KEY';
/** With "-" and a server's address: the token by which that one reaches this device. */
export const PUSH_TOKEN_KEY = 'ZN_PUSH_TOKEN_KEY';
/** Sessions that are over here, and of which their servers don't know that yet. */
export const ENDED_SESSIONS_KEY = 'ZN_ENDED_SESSIONS_KEY';
/** The sign-in at another service whose answer is awaited. */
export const SIGN_IN_KEY = 'ZN_SIGN_IN_KEY';
export const CURRENT_SERVER = 'currentServer';
/** With "-" and the address that the build names: where the operator's server is, unless it is there. */
export const OPERATOR_KEY = 'ZN_OPERATOR_KEY';
/** The server that its user is logging out of. */
export const LEAVING_KEY = 'ZN_LEAVING_KEY';
/** With "-" and a server's address: the name of the client certificate chosen for it. */
export const CERTIFICATE_KEY = 'ZN_CERTIFICATE_KEY';
/** With "-" and a server's address: its basic-authentication credentials in Base64. */
export const BASIC_AUTH_KEY = 'BASIC_AUTH_KEY';
/** With "-" and a server's address: the invitation that was opened for it before the login. */
export const INVITE_KEY = 'ZN_INVITE_KEY';
export const THEME_PREFERENCES_KEY = 'ZN_THEME_PREFERENCES_KEY';
export const SORT_PREFS_KEY = 'ZN_SORT_PREFS_KEY';
export const DEFAULT_BROWSER_KEY = 'DEFAULT_BROWSER_KEY';
/** Behind a server's address: whether its first full load of rooms has run. */
export const TEAMS_MIGRATION_KEY = '_TEAMS_MIGRATION';
/** Behind a server's address and "-", like the others of encryption. */
export const E2E_PUBLIC_KEY = 'ZN_E2E_PUBLIC_KEY';
export const E2E_PRIVATE_KEY = 'ZN_E2E_PRIVATE_KEY';
export const E2E_RANDOM_PASSWORD_KEY = 'ZN_E2E_RANDOM_PASSWORD_KEY';
export const E2E_PUBLISHED = 'ZN_E2E_PUBLISHED';
export const E2E_NEEDS_PASSWORD = 'ZN_E2E_NEEDS_PASSWORD';
export const E2E_DRAFT_ROOM_KEYS = 'ZN_E2E_DRAFT_ROOM_KEYS';
/** The digest of the passcode that opens the app. */
export const PASSCODE_KEY = 'kPasscode';

// Keys of the plain key-value store.

export const CRASH_REPORT_KEY = 'ZN_CRASH_REPORT_KEY';
export const ANALYTICS_EVENTS_KEY = 'ZN_ANALYTICS_EVENTS_KEY';
/** Whether and when the user was asked to rate the app. */
export const REVIEW_KEY = 'reviewKey';
/** How many wrong passcodes were entered in a row. */
export const ATTEMPTS_KEY = 'kAttempts';
/** When so many were wrong that nobody may try for a while. */
export const LOCKED_OUT_TIMER_KEY = 'kLockedOutTimer';
