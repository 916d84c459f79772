/*
 * Keeps one table of setting ids and derives the rest from it: the types, the column lookup and
 * the two lists of what to load. The login list is written by hand, and the session list is
 * whatever the table holds beyond it, worked out once when the module loads. So each id stands in
 * exactly one of the two lists, and a new row goes to the session list unless it is also named for
 * login. A row with null is listed like the others: Assets_favicon_512 is among the session
 * settings though it has no column.
 */
import type { SettingValue } from '@/store/types';

/** The server settings that the app reads, each with the column that holds it; null for one that is not stored. */
export const defaultSettings = {
  Accounts_AllowEmailChange: 'valueAsBoolean',
  Accounts_AllowPasswordChange: 'valueAsBoolean',
  Accounts_AllowRealNameChange: 'valueAsBoolean',
  Accounts_AllowUserAvatarChange: 'valueAsBoolean',
  Accounts_AllowUserProfileChange: 'valueAsBoolean',
  Accounts_AllowUserStatusMessageChange: 'valueAsBoolean',
  Accounts_AllowUsernameChange: 'valueAsBoolean',
  Accounts_AvatarBlockUnauthenticatedAccess: 'valueAsBoolean',
  Accounts_CustomFields: 'valueAsString',
  Accounts_EmailOrUsernamePlaceholder: 'valueAsString',
  Accounts_EmailVerification: 'valueAsBoolean',
  Accounts_NamePlaceholder: 'valueAsString',
  Accounts_PasswordPlaceholder: 'valueAsString',
  Accounts_PasswordReset: 'valueAsBoolean',
  Accounts_RegistrationForm: 'valueAsString',
  Accounts_RegistrationForm_LinkReplacementText: 'valueAsString',
  Accounts_ShowFormLogin: 'valueAsBoolean',
  Accounts_ManuallyApproveNewUsers: 'valueAsBoolean',
  API_Use_REST_For_DDP_Calls: 'valueAsBoolean',
  Accounts_iframe_enabled: 'valueAsBoolean',
  Accounts_Iframe_api_url: 'valueAsString',
  Accounts_Iframe_api_method: 'valueAsString',
  CROWD_Enable: 'valueAsBoolean',
  DirectMesssage_maxUsers: 'valueAsNumber',
  E2E_Enable: 'valueAsBoolean',
  Accounts_Directory_DefaultView: 'valueAsString',
  FEDERATION_Enabled: 'valueAsBoolean',
  Hide_System_Messages: 'valueAsArray',
  LDAP_Enable: 'valueAsBoolean',
  Livechat_request_comment_when_closing_conversation: 'valueAsBoolean',
  Jitsi_Enabled: 'valueAsBoolean',
  Jitsi_SSL: 'valueAsBoolean',
  Jitsi_Domain: 'valueAsString',
  Jitsi_Enabled_TokenAuth: 'valueAsBoolean',
  Jitsi_URL_Room_Hash: 'valueAsBoolean',
  Jitsi_URL_Room_Prefix: 'valueAsString',
  Message_AllowDeleting: 'valueAsBoolean',
  Message_AllowDeleting_BlockDeleteInMinutes: 'valueAsNumber',
  Message_AllowEditing: 'valueAsBoolean',
  Message_AllowEditing_BlockEditInMinutes: 'valueAsNumber',
  Message_AllowPinning: 'valueAsBoolean',
  Message_AllowStarring: 'valueAsBoolean',
  Message_AudioRecorderEnabled: 'valueAsBoolean',
  Message_GroupingPeriod: 'valueAsNumber',
  Message_TimeFormat: 'valueAsString',
  Message_TimeAndDateFormat: 'valueAsString',
  Site_Name: 'valueAsString',
  Site_Url: 'valueAsString',
  Store_Last_Message: 'valueAsBoolean',
  uniqueID: 'valueAsString',
  UI_Allow_room_names_with_special_chars: 'valueAsBoolean',
  UI_Use_Real_Name: 'valueAsBoolean',
  Assets_favicon_512: null,
  Message_Read_Receipt_Enabled: 'valueAsBoolean',
  Message_Read_Receipt_Store_Users: 'valueAsBoolean',
  Threads_enabled: 'valueAsBoolean',
  FileUpload_MediaTypeWhiteList: 'valueAsString',
  FileUpload_MaxFileSize: 'valueAsNumber',
  API_Gitlab_URL: 'valueAsString',
  AutoTranslate_Enabled: 'valueAsBoolean',
  CAS_enabled: 'valueAsBoolean',
  CAS_login_url: 'valueAsString',
  Force_Screen_Lock: 'valueAsBoolean',
  Force_Screen_Lock_After: 'valueAsNumber',
  Allow_Save_Media_to_Gallery: 'valueAsBoolean',
  Accounts_AllowInvisibleStatusOption: 'valueAsBoolean',
  Jitsi_Enable_Teams: 'valueAsBoolean',
  Jitsi_Enable_Channels: 'valueAsBoolean',
} as const;

/** As the server tells it. */
export type FetchedSetting = { _id: string; value: SettingValue; _updatedAt?: string };

/**
 * Taken from the table's keys, so that a misspelled id in LOGIN_SETTINGS, or one whose row was
 * removed, fails to compile.
 */
export type SettingId = keyof typeof defaultSettings;
/**
 * Comes to the four column names in use: valueAsBoolean, valueAsString, valueAsNumber and
 * valueAsArray. This rests on the table's `as const`; without it the values would widen to plain
 * string. Null is taken out here and named again in the lookup's result, where it has a meaning of
 * its own.
 */
type ValueField = Exclude<(typeof defaultSettings)[SettingId], null>;

/**
 * Gives three kinds of answer, and a mere truth test would blur the last two: 'Site_Name' gives
 * 'valueAsString', 'Assets_favicon_512' gives null, and an id that isn't in the table gives
 * undefined. The check for an own key must come before the cast, since any string may be passed:
 * 'toString' gives undefined here, where plain indexing would return the function inherited from
 * Object.prototype.
 */
export const findValueField = (id: string): ValueField | null | undefined =>
  Object.hasOwn(defaultSettings, id) ? defaultSettings[id as SettingId] : undefined;

/** What the login screens need to know. */
export const LOGIN_SETTINGS: SettingId[] = [
  'API_Gitlab_URL',
  'CAS_enabled',
  'CAS_login_url',
  'Accounts_EmailVerification',
  'Accounts_ManuallyApproveNewUsers',
  'Accounts_ShowFormLogin',
  'Site_Url',
  'Accounts_RegistrationForm',
  'Accounts_RegistrationForm_LinkReplacementText',
  'Accounts_EmailOrUsernamePlaceholder',
  'Accounts_PasswordPlaceholder',
  'Accounts_PasswordReset',
  'Accounts_iframe_enabled',
  'Accounts_Iframe_api_url',
  'Accounts_Iframe_api_method',
];

/** What is loaded with every connection. */
export const SESSION_SETTINGS = (Object.keys(defaultSettings) as SettingId[]).filter(
  (id) => !LOGIN_SETTINGS.includes(id),
);
