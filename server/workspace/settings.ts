/**
 * Holds settings as records of an id, a value and the time of the last change. The constructor
 * lays the given values over the defaults and stamps all records with one time. Reading hands out
 * the stored record itself, and set changes that record in place, so a record fetched earlier
 * shows the new value too. A value may be plain, a list of strings, or an object with a default
 * address and perhaps one that replaces it.
 */
export type SettingValue = string | number | boolean | string[] | { url?: string; defaultUrl: string };

/** Settings that every client may read, signed in or not. */
const defaults: Record<string, SettingValue> = {
  API_Gitlab_URL: 'https://gitlab.com',
  API_Use_REST_For_DDP_Calls: false,
  Accounts_AllowEmailChange: true,
  Accounts_AllowInvisibleStatusOption: true,
  Accounts_AllowPasswordChange: true,
  Accounts_AllowRealNameChange: true,
  Accounts_AllowUserAvatarChange: true,
  Accounts_AllowUserProfileChange: true,
  Accounts_AllowUserStatusMessageChange: true,
  Accounts_AllowUsernameChange: true,
  Accounts_AvatarBlockUnauthenticatedAccess: false,
  Accounts_CustomFields: '',
  Accounts_Directory_DefaultView: 'channels',
  Accounts_EmailOrUsernamePlaceholder: '手机号码',
  Accounts_EmailVerification: false,
  Accounts_Iframe_api_method: 'POST',
  Accounts_Iframe_api_url: '',
  Accounts_ManuallyApproveNewUsers: false,
  Accounts_NamePlaceholder: '姓名',
  Accounts_PasswordPlaceholder: '密码',
  Accounts_PasswordReset: true,
  Accounts_RegistrationForm: 'Public',
  Accounts_RegistrationForm_LinkReplacementText: '暂未开放注册，请联系管理员',
  Accounts_ShowFormLogin: true,
  Accounts_iframe_enabled: false,
  Allow_Save_Media_to_Gallery: true,
  Assets_favicon_512: { defaultUrl: 'assets/favicon_512.svg' },
  AutoTranslate_Enabled: true,
  CAS_enabled: false,
  CAS_login_url: '',
  CROWD_Enable: false,
  DirectMesssage_maxUsers: 8,
  E2E_Enable: false,
  FEDERATION_Enabled: false,
  FileUpload_MaxFileSize: 104857600,
  FileUpload_MediaTypeWhiteList: '',
  Force_Screen_Lock: false,
  Force_Screen_Lock_After: 1800,
  Hide_System_Messages: [],
  Jitsi_Domain: '',
  Jitsi_Enable_Channels: true,
  Jitsi_Enable_Teams: true,
  Jitsi_Enabled: true,
  Jitsi_Enabled_TokenAuth: false,
  Jitsi_SSL: false,
  Jitsi_URL_Room_Hash: true,
  Jitsi_URL_Room_Prefix: 'Halvora',
  LDAP_Enable: false,
  Livechat_request_comment_when_closing_conversation: true,
  Message_AllowDeleting: true,
  Message_AllowDeleting_BlockDeleteInMinutes: 0,
  Message_AllowEditing: true,
  Message_AllowEditing_BlockEditInMinutes: 0,
  Message_AllowPinning: true,
  Message_AllowStarring: true,
  Message_AudioRecorderEnabled: true,
  Message_GroupingPeriod: 300,
  Message_Read_Receipt_Enabled: false,
  Message_Read_Receipt_Store_Users: false,
  Message_TimeAndDateFormat: 'LLL',
  Message_TimeFormat: 'HH:mm',
  Site_Name: 'Halvora',
  Site_Url: '',
  Store_Last_Message: true,
  Threads_enabled: true,
  UI_Allow_room_names_with_special_chars: true,
  UI_Use_Real_Name: true,
  uniqueID: '',
};

/**
 * _updatedAt starts as the time handed to the constructor and moves on with each set, even if the
 * new value equals the old.
 */
export interface Setting {
  _id: string;
  value: SettingValue;
  _updatedAt: Date;
}

/**
 * Lists and objects among the defaults are not copied, so they are shared between instances.
 * Replace such a value through set; altering it in place would change the defaults as well.
 */
export class Settings {
  private byId = new Map<string, Setting>();

  constructor(given: Record<string, SettingValue>, at: Date) {
    // Later entries win: a given Site_Name replaces the default one, the other defaults stay, and
    // an id unknown to the defaults is added.
    for (const [_id, value] of Object.entries({ ...defaults, ...given })) {
      this.byId.set(_id, { _id, value, _updatedAt: at });
    }
  }

  get(id: string): Setting | undefined {
    return this.byId.get(id);
  }

  /**
   * Takes a record from get rather than an id, so the caller deals with unknown ids first. The
   * value's type is not compared with that of the old one.
   */
  set(setting: Setting, value: SettingValue) {
    Object.assign(setting, { value, _updatedAt: new Date() });
  }

  /** By id, in alphabetical order. */
  all(): Setting[] {
    // Compares by character code, so capitals come before small letters: 'UI_Use_Real_Name' stands
    // before 'uniqueID'. Ids are unique as keys of the map, so no case for equal ones is needed.
    return [...this.byId.values()].sort((a, b) => (a._id < b._id ? -1 : 1));
  }
}
