/**
 * What follows once the first screen stands, in one piece: of pieces loaded one by one, a browser gets whatever two of
 * them share before it can draw anything.
 */
export { AttachmentView } from './attachment/AttachmentView';
export { KeptVideo } from './attachment/KeptVideo';
export { VideoPlayerView } from './attachment/VideoPlayerView';
export { AuthenticationWebView } from './auth/external/AuthenticationWebView';
export { ForgotPasswordView } from './auth/ForgotPasswordView';
export { LegalView } from './auth/LegalView';
export { MobileVerifyView } from './auth/MobileVerifyView';
export { NewServerView } from './auth/NewServerView';
export { RegisterView } from './auth/RegisterView';
export { SetUsernameView } from './auth/SetUsernameView';
export { SMSRegisterView } from './auth/SMSRegisterView';
export { WorkspaceView } from './auth/WorkspaceView';
export { JitsiMeetView } from './call/JitsiMeetView';
export { ContactsView } from './contacts/ContactsView';
export { CreateChannelView } from './create/CreateChannelView';
export { CreateDiscussionView } from './create/CreateDiscussionView';
export { DirectoryView } from './create/DirectoryView';
export { NewMessageView } from './create/NewMessageView';
export { ForwardLivechatView } from './desk/ForwardLivechatView';
export { LivechatEditView } from './desk/LivechatEditView';
export { QueueListView } from './desk/QueueListView';
export { VisitorNavigationView } from './desk/VisitorNavigationView';
export { DiscoverView } from './discover/DiscoverView';
export {
  CapitalForProjectView,
  ProjectForCapitalView,
  ProjectForCooperationView,
} from './discover/projectViews';
export { WebsiteView } from './discover/WebsiteView';
export { SendMessageQueueView } from './group-send/SendMessageQueueView';
export { InviteFriendView } from './members/InviteFriendView';
export { MyInvitorView } from './members/MyInvitorView';
export { MyTeamView } from './members/MyTeamView';
export { ReportView } from './members/ReportView';
export { MessagesView } from './message-lists/MessagesView';
export { SearchMessagesView } from './message-lists/SearchMessagesView';
export { ModalBlockView } from './message/blocks/ModalBlockView';
export { MarkdownTableView } from './message/markdown/MarkdownTableView';
export { AutoTranslateView } from './room-info/AutoTranslateView';
export { InviteUsersEditView } from './room-info/InviteUsersEditView';
export { InviteUsersView } from './room-info/InviteUsersView';
export { NotificationPrefView } from './room-info/NotificationPrefView';
export { ReadReceiptsView } from './room-info/ReadReceiptsView';
export { RoomActionsView } from './room-info/RoomActionsView';
export { RoomInfoEditView } from './room-info/RoomInfoEditView';
export { RoomInfoView } from './room-info/RoomInfoView';
export { RoomMembersView } from './room-info/RoomMembersView';
export { SelectedUsersView } from './room-info/SelectedUsersView';
export { SelectListView } from './room-info/SelectListView';
export { OpenRoom } from './room/OpenRoom';
export { E2EEncryptionSecurityView } from './security/E2EEncryptionSecurityView';
export { E2EEnterYourPasswordView } from './security/E2EEnterYourPasswordView';
export { E2EHowItWorksView } from './security/E2EHowItWorksView';
export { E2ESaveYourPasswordView } from './security/E2ESaveYourPasswordView';
export { AdminPanelView } from './settings/AdminPanelView';
export { DefaultBrowserView } from './settings/DefaultBrowserView';
export { LanguageView } from './settings/LanguageView';
export { ProfileView } from './settings/ProfileView';
export { ScreenLockConfigView } from './settings/ScreenLockConfigView';
export { SecurityPrivacyView } from './settings/SecurityPrivacyView';
export { SettingsView } from './settings/SettingsView';
export { StatusView } from './settings/StatusView';
export { ThemeView } from './settings/ThemeView';
export { UserInfoView } from './settings/UserInfoView';
export { UserNotificationPrefView } from './settings/UserNotificationPrefView';
export { ShareFiles } from './share/ShareFiles';
export { ShareView } from './share/ShareView';
export { AddChannelTeamView } from './teams/AddChannelTeamView';
export { AddExistingChannelView } from './teams/AddExistingChannelView';
export { TeamChannelsView } from './teams/TeamChannelsView';
export { ThreadMessagesView } from './threads/ThreadMessagesView';
export { PickerView } from '@/ui/PickerView';
