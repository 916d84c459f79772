/*
 * Holds the table of the app's screens: how the code of each is reached, what its header needs and
 * which navigators hold it in each layout. `route` ties a parameter type to an entry without
 * changing it, and the types at the end read those back to check route names and parameters
 * throughout the app. Screens needed at the start are imported directly, while the others go
 * through `further`, which imports their common module only when a loader is called.
 */
import type { NavigatorScreenParams } from '@react-navigation/native';
import type { StackNavigationOptions } from '@react-navigation/stack';

import type { Attachment, MessageRecord } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import type { AuthenticationParams } from '@/screens/auth/external/AuthenticationWebView';
import { loginFormOptions } from '@/screens/auth/LoginForm';
import { LoginView, loginOptions } from '@/screens/auth/LoginView';
import { OnboardingView } from '@/screens/auth/OnboardingView';
import { PasswordLoginView, passwordLoginOptions } from '@/screens/auth/PasswordLoginView';
import { SMSLoginView, smsLoginOptions } from '@/screens/auth/SMSLoginView';
import type { LivechatEditParams } from '@/screens/desk/types';
import type { WebsiteParams } from '@/screens/discover/WebsiteView';
import type { TableParams } from '@/screens/message/markdown/MarkdownTableView';
import type { MessagesParams } from '@/screens/message-lists/kinds';
import { RoomView } from '@/screens/room/RoomView';
import type {
  KnownRoom,
  RoomInfoParams,
  SelectedUsersParams,
  SelectListParams,
} from '@/screens/room-info/types';
import { RoomsListView } from '@/screens/rooms-list/RoomsListView';
import type { ShareParams } from '@/screens/share/types';
import type { FormData } from '@/sync/blocks';
import type { GroupSendRoom } from '@/sync/groupSend/groupSend';
import type { RoomParams } from '@/sync/rooms/goRoom';
import type { PickerParams } from '@/ui/PickerView';

import { ModalAnimation } from './screenOptions';

/** Navigators that hold screens. */
export type Place =
  | 'OutsideStack'
  | 'SetUsernameStack'
  | 'InsideStack'
  | 'MasterDetailStack'
  | 'DrawerNavigator'
  | 'ChatsStackNavigator'
  | 'ContactsStackNavigator'
  | 'DiscoverStackNavigator'
  | 'ProfileStackNavigator'
  | 'AdminPanelStackNavigator'
  | 'NewMessageStackNavigator'
  | 'E2ESaveYourPasswordStackNavigator'
  | 'E2EEnterYourPasswordStackNavigator'
  | 'ModalStackNavigator';

/**
 * The key into `places`. An entry could leave one layout out and would then have no place in it,
 * but each entry below names both.
 */
export type Layout = 'phone' | 'tablet';

/**
 * An entry's code comes from either `screen` or `load`. The type leaves both optional and doesn't
 * enforce the choice, so a new entry has to be given exactly one of them, as all those below are.
 */
export type Route = {
  /** What is needed to log in or to see the rooms comes with the app; any other code follows once that stands. */
  screen?: () => unknown;
  /**
   * Resolves to the component itself and not to its module, which is the form that `lazyScreen`
   * renders. It is a function so that the fetch can wait, and so that it can be called again after
   * a failure.
   */
  load?: () => Promise<unknown>;
  /**
   * A translation key and not a text: this table is built once, at import, so a text translated
   * here would stay in the language of that moment. Titles without a key are written out under
   * `options`, as for ContactsView. Where neither is given, as for SelectListView, the title is
   * left to the screen or its stack.
   */
  title?: TextKey;
  /** Test id of the button that closes a sheet which opened with this screen. */
  closeID?: string;
  /** What else the header needs before the screen, which can set more, is there. */
  options?: StackNavigationOptions | ((props: any) => StackNavigationOptions);
  /** Where each subject has a screen of its own. */
  getId?: (props: any) => string | undefined;
  /** Something is prepared or under way here, which the other layout would not take over. */
  holdsLayout?: boolean;
  /** Where it stands; from elsewhere, it opens in the first of them. */
  places: Partial<Record<Layout, Place[]>>;
};

/** Carries the type of the parameters; a screen reads it as `ScreenProps<'Name'>`. */
type RouteWith<Params> = Route & { takes?: (params: Params) => void };

/**
 * Returns its argument as it is; only the type changes. `Params` can't be inferred from the
 * options, so an entry has to name it, as in `route<ShareParams>`. Left out, it is undefined, and
 * the screen takes no parameters. No entry sets `takes`, which is there only to carry that type.
 */
const route = <Params = undefined>(options: Route): RouteWith<Params> => options;

/**
 * `typeof import` exists only for the compiler and loads nothing. It limits `further` to the names
 * that the module really exports, so a misspelt or removed screen fails at compile time and not
 * when a user opens it.
 */
type FurtherScreen = keyof typeof import('@/screens/furtherScreens');

/**
 * Gives back a loader, so nothing is fetched while the table is being built. All loaders import
 * the same module: the first one called brings it in, and later ones get it from the module cache.
 * Two entries may name the same export, as AddContactView and DirectoryView do, and then show the
 * same component under different route names. A screen imported directly at the top would come
 * with the start again.
 */
const further = (name: FurtherScreen) => async () => (await import('@/screens/furtherScreens'))[name];

/**
 * both('OutsideStack') gives { phone: ['OutsideStack'], tablet: ['OutsideStack'] }. The two keys
 * share one array, so changing it in place for one layout would change the other. The screens for
 * logging in need both, since `RootNavigator` mounts the same OutsideStack whatever the layout.
 */
const both = (...places: Place[]) => ({ phone: places, tablet: places });
/** A phone shows it in these, a tablet in a sheet over its two columns. */
const orSheet = (...phone: Place[]) => ({ phone, tablet: ['ModalStackNavigator'] satisfies Place[] });
/** A tablet opens these in a sheet too, but has them also in the profile's own stack. */
const PROFILE = {
  phone: ['ProfileStackNavigator'],
  tablet: ['ModalStackNavigator', 'ProfileStackNavigator'],
} satisfies Route['places'];
/** Over everything else, tabs and columns included. */
const WHOLE_WINDOW = { phone: ['InsideStack'], tablet: ['MasterDetailStack'] } satisfies Route['places'];
/**
 * Given in the table, it holds from the first frame; set by the screen itself, it would come only
 * after a header had been drawn.
 */
const WITHOUT_HEADER = { headerShown: false };

/**
 * Every screen of the app: its name, its parameters, its code and where it stands on a phone and beside a tablet's rooms
 * list. A navigator shows its screens in this order and opens at the first.
 */
export const routes = {
  OnboardingView: route({
    // The component is read when the function is called and not while the table is built, so this
    // also works if a screen's module and this one import each other. This entry has to stay the
    // first of OutsideStack for logging in to begin here. Its name is also compared as a string in
    // `isPassed`, which leaves it out of the steps back, so a new name has to be carried over
    // there.
    screen: () => OnboardingView,
    options: WITHOUT_HEADER,
    places: both('OutsideStack'),
  }),
  NewServerView: route({
    load: further('NewServerView'),
    title: 'Workspaces',
    places: both('OutsideStack'),
  }),
  LoginView: route({ screen: () => LoginView, options: loginOptions, places: both('OutsideStack') }),
  SMSLoginView: route({ screen: () => SMSLoginView, options: smsLoginOptions, places: both('OutsideStack') }),
  PasswordLoginView: route<{ username?: string } | undefined>({
    // With `| undefined` in its type, a screen can be opened by name alone. Without it, as for
    // AuthenticationWebView, the compiler asks each caller for the parameters, and the screen may
    // count on them.
    screen: () => PasswordLoginView,
    options: passwordLoginOptions,
    places: both('OutsideStack'),
  }),
  ForgotPasswordView: route({
    load: further('ForgotPasswordView'),
    title: 'Reset_password',
    places: both('OutsideStack'),
  }),
  RegisterView: route<{ title?: string } | undefined>({
    load: further('RegisterView'),
    options: loginFormOptions('一键注册', 'register-view-more'),
    places: both('OutsideStack'),
  }),
  SMSRegisterView: route({
    load: further('SMSRegisterView'),
    options: loginFormOptions('短信注册', 'register-view-more'),
    places: both('OutsideStack'),
  }),
  MobileVerifyView: route<{ /** The route to open with the verified number as `mobile`. */ next: string }>({
    load: further('MobileVerifyView'),
    title: 'Mobile_Verify',
    places: both('OutsideStack'),
  }),
  LegalView: route({
    load: further('LegalView'),
    title: 'Legal',
    places: both('OutsideStack'),
  }),
  WorkspaceView: route({
    load: further('WorkspaceView'),
    title: 'Your_workspace',
    places: both('OutsideStack'),
  }),
  AuthenticationWebView: route<AuthenticationParams>({
    load: further('AuthenticationWebView'),
    options: { ...ModalAnimation, presentation: 'modal' },
    places: both('OutsideStack'),
  }),
  SetUsernameView: route({
    load: further('SetUsernameView'),
    places: both('SetUsernameStack'),
  }),

  RoomsListView: route({
    // Being above RoomView makes this the first screen of a phone's chats stack. On a tablet it
    // stands in the drawer navigator instead, which leaves RoomView as the only entry for that
    // stack, and so its first. Moving another ChatsStackNavigator entry above this one would
    // change what a phone opens with.
    screen: () => RoomsListView,
    places: { phone: ['ChatsStackNavigator'], tablet: ['DrawerNavigator'] },
  }),
  RoomView: route<RoomParams | undefined>({
    // The parameters may be missing because on a tablet this screen is there before a room has
    // been chosen. `findRoomInFront` looks for this very name and reads `rid` and `tmid` from the
    // parameters; without a `rid` it reports no room. Renaming the route or those parameters has
    // to be done there too.
    screen: () => RoomView,
    places: both('ChatsStackNavigator'),
  }),
  MarkdownTableView: route<TableParams>({
    load: further('MarkdownTableView'),
    title: 'Table',
    places: orSheet('ChatsStackNavigator'),
  }),

  RoomActionsView: route<RoomInfoParams>({
    load: further('RoomActionsView'),
    title: 'Actions',
    closeID: 'room-actions-view-close',
    places: orSheet('ChatsStackNavigator'),
  }),
  RoomInfoView: route<RoomInfoParams>({
    load: further('RoomInfoView'),
    title: 'Room_Info',
    places: orSheet('ChatsStackNavigator'),
  }),
  RoomInfoEditView: route<RoomInfoParams>({
    load: further('RoomInfoEditView'),
    title: 'Room_Info_Edit',
    holdsLayout: true,
    places: orSheet('ChatsStackNavigator'),
  }),
  RoomMembersView: route<Pick<RoomInfoParams, 'rid' | 'room'>>({
    load: further('RoomMembersView'),
    title: 'Members',
    places: orSheet('ChatsStackNavigator'),
  }),
  SelectListView: route<SelectListParams>({
    load: further('SelectListView'),
    places: orSheet('ChatsStackNavigator'),
  }),
  SelectedUsersView: route<SelectedUsersParams>({
    load: further('SelectedUsersView'),
    title: 'Select_Users',
    holdsLayout: true,
    places: orSheet('ChatsStackNavigator'),
  }),
  InviteUsersView: route<{ rid: string }>({
    load: further('InviteUsersView'),
    title: 'Invite_users',
    places: orSheet('ChatsStackNavigator'),
  }),
  InviteUsersEditView: route<{ rid: string }>({
    load: further('InviteUsersEditView'),
    title: 'Invite_users',
    places: orSheet('ChatsStackNavigator'),
  }),
  NotificationPrefView: route<Pick<RoomInfoParams, 'rid' | 'room'>>({
    load: further('NotificationPrefView'),
    title: 'Notification_Preferences',
    places: orSheet('ChatsStackNavigator'),
  }),
  ThreadMessagesView: route<{ rid: string; t?: string }>({
    load: further('ThreadMessagesView'),
    title: 'Threads',
    places: orSheet('ChatsStackNavigator'),
  }),
  ReadReceiptsView: route<{ messageId: string }>({
    load: further('ReadReceiptsView'),
    title: 'Read_Receipt',
    closeID: 'read-receipt-view-close',
    places: orSheet('ChatsStackNavigator'),
  }),
  SearchMessagesView: route<{ rid: string }>({
    load: further('SearchMessagesView'),
    title: 'Search',
    places: orSheet('ChatsStackNavigator'),
  }),
  MessagesView: route<MessagesParams>({
    load: further('MessagesView'),
    // One screen serves several lists, and `name` is at once the choice of list and the
    // translation key of its title. As a function, it is worked out from the route and in the
    // language in use at that time. `params` is read without a check, as the type requires it.
    options: ({ route }: { route: { params: MessagesParams } }) => ({ title: i18n.t(route.params.name) }),
    places: orSheet('ChatsStackNavigator'),
  }),
  AutoTranslateView: route<{ rid: string }>({
    load: further('AutoTranslateView'),
    title: 'Auto_Translate',
    places: orSheet('ChatsStackNavigator'),
  }),

  QueueListView: route({
    load: further('QueueListView'),
    title: 'Queued_chats',
    closeID: 'directory-view-close',
    places: orSheet('ChatsStackNavigator'),
  }),
  ForwardLivechatView: route<{ rid: string }>({
    load: further('ForwardLivechatView'),
    title: 'Forward_Chat',
    places: orSheet('ChatsStackNavigator'),
  }),
  VisitorNavigationView: route<{ rid: string }>({
    load: further('VisitorNavigationView'),
    title: 'Navigation_history',
    places: orSheet('ChatsStackNavigator'),
  }),
  LivechatEditView: route<LivechatEditParams>({
    load: further('LivechatEditView'),
    title: 'Livechat_edit',
    holdsLayout: true,
    places: orSheet('ChatsStackNavigator'),
  }),

  NewMessageView: route({
    load: further('NewMessageView'),
    title: 'New_Message',
    closeID: 'new-message-view-close',
    places: orSheet('NewMessageStackNavigator'),
  }),
  SelectedUsersViewCreateChannel: route<SelectedUsersParams>({
    load: further('SelectedUsersView'),
    title: 'Select_Users',
    holdsLayout: true,
    places: orSheet('NewMessageStackNavigator'),
  }),
  CreateChannelView: route<{ isTeam?: boolean; teamId?: string } | undefined>({
    load: further('CreateChannelView'),
    // The parameters may be missing here, hence the `?.`: opened with { isTeam: true } it is
    // titled 'Create_Team', with only a `teamId` or with nothing 'Create_Channel'. On a phone it
    // stands in two stacks, so that it can follow the choice of members in the new-message stack
    // as well as open over a chat.
    options: ({ route }: { route: { params?: { isTeam?: boolean } } }) => ({
      title: i18n.t(route.params?.isTeam ? 'Create_Team' : 'Create_Channel'),
    }),
    holdsLayout: true,
    places: orSheet('ChatsStackNavigator', 'NewMessageStackNavigator'),
  }),
  CreateDiscussionView: route<{ message?: MessageRecord; channel?: KnownRoom } | undefined>({
    load: further('CreateDiscussionView'),
    title: 'Create_Discussion',
    holdsLayout: true,
    places: orSheet('NewMessageStackNavigator'),
  }),
  AddContactView: route({
    load: further('DirectoryView'),
    title: 'Add_contact',
    closeID: 'directory-view-close',
    options: { headerTitleAlign: 'center' },
    places: orSheet('ChatsStackNavigator'),
  }),
  ContactsView: route({
    load: further('ContactsView'),
    options: { title: '通讯录' },
    places: both('ContactsStackNavigator'),
  }),
  DirectoryView: route({
    load: further('DirectoryView'),
    title: 'Add_contact',
    closeID: 'directory-view-close',
    options: { headerTitleAlign: 'center' },
    places: orSheet('ContactsStackNavigator'),
  }),
  SendMessageQueueView: route<{ rooms: GroupSendRoom[] }>({
    load: further('SendMessageQueueView'),
    options: { title: '群发消息' },
    holdsLayout: true,
    places: both('ContactsStackNavigator'),
  }),

  TeamChannelsView: route<{ teamId: string }>({
    load: further('TeamChannelsView'),
    places: orSheet('ChatsStackNavigator'),
  }),
  AddChannelTeamView: route<{ teamId: string }>({
    load: further('AddChannelTeamView'),
    title: 'Add_Channel_to_Team',
    places: orSheet('ChatsStackNavigator'),
  }),
  AddExistingChannelView: route<{ teamId: string }>({
    load: further('AddExistingChannelView'),
    title: 'Add_Existing_Channel',
    holdsLayout: true,
    places: orSheet('ChatsStackNavigator'),
  }),

  ModalBlockView: route<{ data: FormData }>({
    load: further('ModalBlockView'),
    // Each form has a screen of its own, also above another.
    getId: ({ params }: { params?: { data?: FormData } }) => params?.data?.viewId,
    holdsLayout: true,
    places: WHOLE_WINDOW,
  }),
  ShareView: route<ShareParams>({
    load: further('ShareView'),
    holdsLayout: true,
    places: WHOLE_WINDOW,
  }),
  AttachmentView: route<{ attachment: Attachment }>({
    load: further('AttachmentView'),
    options: { gestureEnabled: false },
    places: WHOLE_WINDOW,
  }),
  VideoPlayerView: route<{
    /** Of a file on this device. */
    videoPath: string;
    /** Of the message to report; asked once the user does. */
    findMessageId?: () => Promise<string>;
    /** Where it came from, to be had where it can't be played. */
    file?: { link: string; name?: string };
  }>({
    load: further('VideoPlayerView'),
    options: { headerShown: false, gestureEnabled: false },
    places: WHOLE_WINDOW,
  }),
  JitsiMeetView: route<{ url: string; onlyAudio?: boolean; rid: string }>({
    load: further('JitsiMeetView'),
    // A hand that wanders over the picture must not end the call.
    options: { headerShown: false, gestureEnabled: false },
    holdsLayout: true,
    places: WHOLE_WINDOW,
  }),

  DiscoverView: route({
    load: further('DiscoverView'),
    title: 'Discover',
    options: { headerTitleAlign: 'center' },
    places: both('DiscoverStackNavigator'),
  }),
  WebsiteView: route<WebsiteParams | undefined>({
    load: further('WebsiteView'),
    options: { title: '' },
    places: both('DiscoverStackNavigator'),
  }),
  ProjectForCooperationView: route({
    load: further('ProjectForCooperationView'),
    title: 'project_for_cooperation',
    places: both('DiscoverStackNavigator'),
  }),
  ProjectForCapitalView: route({
    load: further('ProjectForCapitalView'),
    title: 'project_for_capital',
    places: both('DiscoverStackNavigator'),
  }),
  CapitalForProjectView: route({
    load: further('CapitalForProjectView'),
    title: 'capital_for_project',
    places: both('DiscoverStackNavigator'),
  }),

  ProfileView: route({
    load: further('ProfileView'),
    title: 'Profile',
    closeID: 'settings-view-close',
    places: PROFILE,
  }),
  SettingsView: route({
    load: further('SettingsView'),
    title: 'Settings',
    closeID: 'settings-view-close',
    places: PROFILE,
  }),
  LanguageView: route({
    load: further('LanguageView'),
    title: 'Change_Language',
    places: PROFILE,
  }),
  UserInfoView: route({
    load: further('UserInfoView'),
    title: 'UserInfo',
    holdsLayout: true,
    places: PROFILE,
  }),
  InviteFriendView: route({
    load: further('InviteFriendView'),
    title: 'invite_friend',
    places: PROFILE,
  }),
  MyTeamView: route({
    load: further('MyTeamView'),
    title: 'my_teams',
    places: PROFILE,
  }),
  MyInvitorView: route({
    load: further('MyInvitorView'),
    title: 'my_inviter',
    places: PROFILE,
  }),
  ReportView: route({
    load: further('ReportView'),
    title: 'report_center',
    places: both('ProfileStackNavigator'),
  }),
  WebsiteView2: route<WebsiteParams | undefined>({
    load: further('WebsiteView'),
    options: { title: '' },
    places: PROFILE,
  }),
  StatusView: route({
    load: further('StatusView'),
    title: 'Edit_Status',
    holdsLayout: true,
    places: orSheet('InsideStack'),
  }),
  UserNotificationPrefView: route({
    load: further('UserNotificationPrefView'),
    title: 'Notification_Preferences',
    places: PROFILE,
  }),
  DefaultBrowserView: route({
    load: further('DefaultBrowserView'),
    title: 'Default_browser',
    places: PROFILE,
  }),
  ThemeView: route({
    load: further('ThemeView'),
    title: 'Theme',
    places: PROFILE,
  }),
  AdminPanelView: route({
    load: further('AdminPanelView'),
    title: 'Admin_Panel',
    places: orSheet('AdminPanelStackNavigator'),
  }),
  E2EEncryptionSecurityView: route({
    load: further('E2EEncryptionSecurityView'),
    title: 'E2E_Encryption',
    places: PROFILE,
  }),
  E2ESaveYourPasswordView: route({
    load: further('E2ESaveYourPasswordView'),
    title: 'Save_Your_E2E_Password',
    closeID: 'e2e-save-your-password-view-close',
    places: orSheet('E2ESaveYourPasswordStackNavigator'),
  }),
  E2EHowItWorksView: route({
    load: further('E2EHowItWorksView'),
    title: 'How_It_Works',
    places: orSheet('E2ESaveYourPasswordStackNavigator'),
  }),
  E2EEnterYourPasswordView: route({
    load: further('E2EEnterYourPasswordView'),
    title: 'Enter_Your_E2E_Password',
    closeID: 'e2e-enter-your-password-view-close',
    places: orSheet('E2EEnterYourPasswordStackNavigator'),
  }),
  SecurityPrivacyView: route({
    load: further('SecurityPrivacyView'),
    title: 'Security_and_privacy',
    places: PROFILE,
  }),
  ScreenLockConfigView: route({
    load: further('ScreenLockConfigView'),
    title: 'Screen_lock',
    places: PROFILE,
  }),
  PickerView: route<PickerParams | undefined>({
    load: further('PickerView'),
    title: 'Select_an_option',
    places: {
      phone: ['ChatsStackNavigator', 'ProfileStackNavigator'],
      tablet: ['ModalStackNavigator', 'ProfileStackNavigator'],
    },
  }),
} satisfies Record<string, Route>;

/**
 * Keeps the exact names and each entry's `Params`, because the table is checked with `satisfies`.
 * Annotated as Record<string, Route>, it would accept any string as a name and lose the parameter
 * types.
 */
type Table = typeof routes;
/**
 * Reads `Params` back from the type of `takes`. PasswordLoginView gives { username?: string } |
 * undefined, ShareView gives ShareParams, and WorkspaceView, which names none, gives undefined. A
 * new entry is thus known to the whole app without being listed a second time.
 */
type Screens = { [Name in keyof Table]: Table[Name] extends RouteWith<infer Params> ? Params : never };

/** Navigators that can be gone to themselves, at their first screen or at a named one. */
type Navigators = {
  /**
   * `undefined` means that it is gone to by name, with no screen named. A member of `Place` that
   * isn't listed here, such as NewMessageStackNavigator, isn't added to the checked names and is
   * reached through one of its screens.
   */
  DrawerNavigator: undefined;
  ChatsStackNavigator: undefined;
  /**
   * Opens at ContactsView in both layouts. DirectoryView joins it only on a phone; a tablet shows
   * that one in a sheet.
   */
  ContactsStackNavigator: undefined;
  DiscoverStackNavigator: undefined;
  /**
   * Opens at ProfileView in both layouts. On a tablet, LanguageView opened from within this stack
   * stays in it, but from elsewhere it comes in a sheet, because `PROFILE` names
   * ModalStackNavigator first.
   */
  ProfileStackNavigator: undefined;
  /**
   * Holds AdminPanelView on a phone. On a tablet no entry is placed in it, as that screen opens in
   * a sheet.
   */
  AdminPanelStackNavigator: undefined;
  /**
   * Takes the screen to show and its parameters, such as { screen: 'RoomInfoView', params }, and
   * the two are checked against each other. The type admits every name in the table, also those
   * with no place in the sheet, so the caller has to pick one whose tablet places include
   * ModalStackNavigator.
   */
  ModalStackNavigator: NavigatorScreenParams<Screens>;
};

/**
 * React Navigation takes its default parameter list from this global namespace, so `useNavigation`
 * and the like are checked without naming a type at each use.
 */
declare global {
  namespace ReactNavigation {
    // An interface, because only that merges with the library's own declaration; a type alias of
    // the same name would clash with it. Screens and navigators share one set of names here, so a
    // screen must not be called like a navigator with other parameters.
    interface RootParamList extends Screens, Navigators {}
  }
}
