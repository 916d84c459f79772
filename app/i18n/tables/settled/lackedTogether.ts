import type { TextKey } from '../chinese';

/*
 * Texts that several languages lack together, by what they are about. A language names the groups it lacks whole and
 * then its own; when it gains one text of a group, that text moves from the group to the languages still without it.
 */

/** The buttons for more, newer and older messages. */
export const LOADING_MESSAGES: TextKey[] = ['Load_More', 'Load_Newer', 'Load_Older'];

/** Creating, leaving, deleting and converting teams, their channels and the roles in them. */
export const MANAGING_TEAMS: TextKey[] = [
  'remove',
  'Leader',
  'Moderator',
  'Owner',
  'Create_Team',
  'Team_Name',
  'Read_Only_Team',
  'Broadcast_Team',
  'creating_team',
  'team-name-already-exists',
  'Add_Channel_to_Team',
  'Create_New',
  'Add_Existing',
  'Remove_from_Team',
  'Auto-join',
  'Remove_Team_Room_Warning',
  'Confirmation',
  'You_are_leaving_the_team',
  'Leave_Team',
  'Select_Team',
  'Select_Team_Channels',
  'Cannot_leave',
  'Cannot_remove',
  'Cannot_delete',
  'Last_owner_team_room',
  'last-owner-can-not-be-removed',
  'Remove_User_Teams',
  'Delete_Team',
  'Select_channels_to_delete',
  'You_are_deleting_the_team',
  'Removing_user_from_this_team',
  'Remove_User_Team_Channels',
  'Remove_Member',
  'leaving_team',
  'removing_team',
  'moving_channel_to_team',
  'deleting_team',
  'member-does-not-exist',
  'Convert',
  'Convert_to_Team',
  'Convert_to_Team_Warning',
  'Move_to_Team',
  'Move_Channel_Paragraph',
  'Move_to_Team_Warning',
  'Converting_Team_To_Channel',
  'Select_Team_Channels_To_Delete',
  'You_are_converting_the_team',
];

/** Who may enter a team and write in it, and what it says of its channels. */
export const TEAM_ACCESS: TextKey[] = [
  'error-no-owner-channel',
  'All_users_in_the_team_can_write_new_messages',
  'move',
  'Everyone_can_access_this_team',
  'Just_invited_people_can_access_this_team',
  'N_channels',
];

export const ENCRYPTION_SWITCHED: TextKey[] = [
  'This_room_encryption_has_been_enabled_by__username_',
  'This_room_encryption_has_been_disabled_by__username_',
];

/** What a team shows when it is empty or has been left or deleted. */
export const TEAM_NOTICES: TextKey[] = [
  'Teams',
  'No_team_channels_found',
  'Team_not_found',
  'Private_Team',
  'Left_The_Team_Successfully',
  'Add_Existing_Channel',
  'Left_The_Room_Successfully',
  'Deleted_The_Team_Successfully',
  'Deleted_The_Room_Successfully',
  'Convert_to_Channel',
];

/** Changing and resetting the password of the encryption. */
export const ENCRYPTION_PASSWORD: TextKey[] = [
  'Security_and_privacy',
  'E2E_encryption_change_password_title',
  'E2E_encryption_change_password_description',
  'E2E_encryption_change_password_error',
  'E2E_encryption_change_password_success',
  'E2E_encryption_change_password_message',
  'E2E_encryption_change_password_confirmation',
  'E2E_encryption_reset_title',
  'E2E_encryption_reset_description',
  'E2E_encryption_reset_button',
  'E2E_encryption_reset_error',
  'E2E_encryption_reset_message',
  'E2E_encryption_reset_confirmation',
];

export const THREAD_FILTERS: TextKey[] = [
  'Following',
  'Threads_displaying_all',
  'Threads_displaying_following',
  'Threads_displaying_unread',
  'No_threads',
  'No_threads_following',
  'No_threads_unread',
  'Messagebox_Send_to_channel',
];

/** Ignoring and removing members, and the roles they are given. */
export const ROOM_MEMBERS: TextKey[] = [
  'Remove_from_room',
  'Ignore',
  'Unignore',
  'User_has_been_ignored',
  'User_has_been_unignored',
  'User_has_been_removed_from_s',
  'User__username__is_now_a_leader_of__room_name_',
  'User__username__is_now_a_moderator_of__room_name_',
  'User__username__is_now_a_owner_of__room_name_',
  'User__username__removed_from__room_name__leaders',
  'User__username__removed_from__room_name__moderators',
  'User__username__removed_from__room_name__owners',
  'The_user_will_be_removed_from_s',
  'Yes_remove_user',
  'Direct_message',
  'Message_Ignored',
];

export const WORKSPACE_ADDRESS: TextKey[] = ['Enter_workspace_URL', 'Workspace_URL_Example'];

export const SCREEN_LOCK: TextKey[] = [
  'Screen_lock',
  'Local_authentication_biometry_title',
  'Local_authentication_biometry_fallback',
  'Local_authentication_unlock_option',
  'Local_authentication_change_passcode',
  'Local_authentication_info',
  'Local_authentication_facial_recognition',
  'Local_authentication_fingerprint',
  'Local_authentication_unlock_with_label',
  'Local_authentication_auto_lock_60',
  'Local_authentication_auto_lock_300',
  'Local_authentication_auto_lock_900',
  'Local_authentication_auto_lock_1800',
  'Local_authentication_auto_lock_3600',
  'Passcode_enter_title',
  'Passcode_choose_title',
  'Passcode_choose_confirm_title',
  'Passcode_choose_error',
  'Passcode_choose_force_set',
  'Passcode_app_locked_title',
  'Passcode_app_locked_subtitle',
  'After_seconds_set_by_admin',
  'Dont_activate',
];

export const SAVING_ENCRYPTION_PASSWORD: TextKey[] = [
  'Save_Your_E2E_Password',
  'Save_Your_Encryption_Password',
  'Save_Your_Encryption_Password_warning',
  'Save_Your_Encryption_Password_info',
];

/** Confirming an email address, and waiting for the account to be activated. */
export const VERIFYING_ACCOUNT: TextKey[] = [
  'Send_me_the_code_again',
  'Verify',
  'Verify_email_title',
  'Verify_email_desc',
  'Verify_your_email_for_the_code_we_sent',
  'You_need_to_verifiy_your_email_address_to_get_notications',
  'Wait_activation_warning',
];

/** Taking enquiries from the queue and giving them back. */
export const SERVICE_QUEUE: TextKey[] = [
  'Return',
  'Select_a_Department',
  'Take_it',
  'Would_you_like_to_return_the_inquiry',
  'Queued_chats',
  'Queue_is_empty',
];

/** Ending the sessions on other devices. */
export const OTHER_SESSIONS: TextKey[] = [
  'Logout_from_other_logged_in_locations',
  'You_will_be_logged_out_from_other_locations',
  'Logged_out_of_other_clients_successfully',
  'Logout_failed',
];

/** The workspaces the app knows, and what it holds of them. */
export const WORKSPACES: TextKey[] = [
  'Uses_server_configuration',
  'Waiting_for_network',
  'Workspaces',
  'Your_workspace',
  'You_will_unset_a_certificate_for_this_server',
  'This_will_remove_all_data_from_this_server',
  'Log_analytics_events',
];

/** Answering, marking and starting conversations, and who may write in them. */
export const CONVERSATION: TextKey[] = [
  'Start_a_Discussion',
  'The_user_wont_be_able_to_type_in_roomName',
  'The_user_will_be_able_to_type_in_roomName',
  'You_were_removed_from_channel',
  'Reply_in_Thread',
  'Mark_unread',
];

/** The words of choices and their answers. */
export const CHOOSING: TextKey[] = [
  'Remove',
  'Saved',
  'Select_a_Channel',
  'Select_an_option',
  'Select_a_User',
  'User',
  'Yes',
];

/** Conversations with the visitors of a website. */
export const SERVICE_CHATS: TextKey[] = [
  'Agent',
  'Closing_chat',
  'Chat_closed_by_agent',
  'Conversation',
  'Department',
  'Forward',
  'Forward_Chat',
  'Forward_to_department',
  'Forward_to_user',
  'IP',
  'No_available_agents_to_transfer',
  'Omnichannel',
  'Open_Livechats',
  'Omnichannel_enable_alert',
  'OS',
  'Phone',
  'Please_add_a_comment',
];

export const ENCRYPTED_ROOMS: TextKey[] = [
  'E2E_How_It_Works_info1',
  'E2E_How_It_Works_info2',
  'E2E_How_It_Works_info3',
  'E2E_How_It_Works_info4',
  'End_to_end_encrypted_room',
  'end_to_end_encryption',
  'Encrypted',
  'Encrypted_message',
  'Enter_Your_E2E_Password',
  'Enter_Your_Encryption_Password_desc1',
  'Enter_Your_Encryption_Password_desc2',
  'Encryption_error_title',
  'Encryption_error_desc',
];

export const HIDING_SYSTEM_MESSAGES: TextKey[] = [
  'Hide_System_Messages',
  'Hide_type_messages',
  'Message_HideType_uj',
  'Message_HideType_ul',
  'Message_HideType_ru',
  'Message_HideType_au',
  'Message_HideType_mute_unmute',
  'Message_HideType_r',
  'Message_HideType_ut',
  'Message_HideType_wm',
  'Message_HideType_rm',
  'Message_HideType_subscription_role_added',
  'Message_HideType_subscription_role_removed',
  'Message_HideType_room_archived',
  'Message_HideType_room_unarchived',
  'Overwrites_the_server_configuration_and_use_room_config',
];

/** Choosing a workspace and logging in. */
export const FIRST_STEPS: TextKey[] = [
  'Code_or_password_invalid',
  'Do_you_have_an_account',
  'Join_our_open_workspace',
  'Join_your_workspace',
  'Onboarding_description',
  'Onboarding_join_workspace',
  'Onboarding_subtitle',
  'Onboarding_join_open_description',
  'Onboarding_agree_terms',
  'Onboarding_less_options',
  'Onboarding_more_options',
  'Open_your_authentication_app_and_enter_the_code',
  'OR',
];

export const DISCUSSIONS: TextKey[] = [
  'A_meaningful_name_for_the_discussion_room',
  'Create_Discussion',
  'Discussion_Desc',
  'Discussion_name',
  'Parent_channel_or_group',
];

/** Where links are opened, and clearing the cookies kept for them. */
export const LINKS_AND_COOKIES: TextKey[] = [
  'Browser',
  'Clear_cookies_alert',
  'Clear_cookies_desc',
  'Clear_cookies_yes',
  'Clear_cookies_no',
  'Choose_where_you_want_links_be_opened',
  'In_app',
];

/** What shows while something takes its time. */
export const PLEASE_WAIT: TextKey[] = [
  'Change_language_loading',
  'Clear_cache_loading',
  'Logging_out',
  'Please_wait',
];

export const NOTIFICATION_MODES: TextKey[] = [
  'Desktop_Alert_info',
  'Email_Notification_Mode_All',
  'Email_Notification_Mode_Disabled',
];

/** The question for the right to read files. */
export const READING_FILES: TextKey[] = ['Read_External_Permission_Message', 'Read_External_Permission'];

export const RATING_THE_APP: TextKey[] = [
  'Review_app_title',
  'Review_app_desc',
  'Review_app_yes',
  'Review_app_no',
  'Review_app_later',
  'Review_app_unable_store',
  'Review_this_app',
];

/** Sharing an invitation, and when it ends. */
export const SHARED_INVITE_LINK: TextKey[] = [
  'Share_Link',
  'Your_invite_link_will_expire_after__usesLeft__uses',
  'Your_invite_link_will_expire_on__date__or_after__usesLeft__uses',
  'Your_invite_link_will_expire_on__date__',
  'Your_invite_link_will_never_expire',
];

export const CLEARING_DATA: TextKey[] = [
  'You_will_be_logged_out_of_this_application',
  'Clear',
  'This_will_clear_all_your_offline_data',
];

/** The question for the right to save files, and the news that one is saved. */
export const SAVING_FILES: TextKey[] = [
  'saved_to_gallery',
  'Write_External_Permission_Message',
  'Write_External_Permission',
];

export const OWN_STATUS: TextKey[] = ['Set_custom_status', 'Set_status', 'Status_saved_successfully'];
