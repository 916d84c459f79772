import type { Query } from '@nozbe/watermelondb';
import { children, date, field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { chosenName, json, lastMessage } from './fields';
import type { MessageRecord } from './MessageRecord';
import { readPerson, readTexts } from './shapes';
import type { ThreadMessageRecord } from './ThreadMessageRecord';
import type { ThreadRecord } from './ThreadRecord';
import type { LastMessage, PersonRef, Visitor } from './types';

export const TABLE_NAME = 'subscriptions';

/** A room as the user has it; its id is the room's. */
export class SubscriptionRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  static associations = {
    messages: { type: 'has_many', foreignKey: 'rid' },
    threads: { type: 'has_many', foreignKey: 'rid' },
    thread_messages: { type: 'has_many', foreignKey: 'subscription_id' },
    uploads: { type: 'has_many', foreignKey: 'rid' },
  } as const;

  /** The server's id for this user's part in the room; the record's own is the room's. */
  @field('_id') _id!: string;
  /** Pinned to the top of the list. */
  @field('f') f!: boolean;
  /** The room's type: "c", "p", "d" or "l", see `RoomType`. */
  @field('t') t!: string;
  /** When the user came into it. */
  @date('ts') ts!: Date;
  /** Up to when the user has read it, on any device. */
  @date('ls') ls!: Date;
  @chosenName('name') name!: string;
  @chosenName('fname') fname!: string;
  @field('rid') rid!: string;
  /** It stands in the list: the user has not hidden it. */
  @field('open') open!: boolean;
  /** Something in it is unread, also what `unread` doesn't count, such as replies in threads. */
  @field('alert') alert!: boolean;
  @json('roles', readTexts) roles?: string[];
  @field('unread') unread!: number;
  @field('user_mentions') userMentions!: number;
  @field('group_mentions') groupMentions!: number;
  /** Threads with replies that the user has not read, by the ids of their heads; the next two are those with a mention. */
  @json('tunread', readTexts) tunread?: string[];
  @json('tunread_user', readTexts) tunreadUser?: string[];
  @json('tunread_group', readTexts) tunreadGroup?: string[];
  /** When something last happened in it, by which the list is sorted. */
  @date('room_updated_at') roomUpdatedAt!: Date;
  /** When the server made the last change that is stored here, of the user's part and of what all members share. */
  @date('own_changed_at') ownChangedAt!: Date | null;
  @date('shared_changed_at') sharedChangedAt!: Date | null;
  /** Only some may write there. */
  @field('ro') ro!: boolean;
  /** Up to when its messages here are as the server has them, and not when it was opened. */
  @date('last_open') lastOpen!: Date | null;
  @lastMessage('last_message') lastMessage?: LastMessage;
  @field('description') description!: string | null;
  @field('announcement') announcement!: string | null;
  @field('banner_closed') bannerClosed!: boolean | null;
  @field('topic') topic!: string | null;
  /** Either of the two closes a direct message; `blocker` is set where it was this user who blocked the other. */
  @field('blocked') blocked!: boolean | null;
  @field('blocker') blocker!: boolean | null;
  @field('react_when_read_only') reactWhenReadOnly!: boolean | null;
  @field('archived') archived!: boolean;
  @field('join_code_required') joinCodeRequired!: boolean | null;
  @json('muted', readTexts) muted?: string[];
  @json('ignored', readTexts) ignored?: string[];
  @field('broadcast') broadcast!: boolean | null;
  /** Set on a discussion: the room it belongs to. */
  @field('prid') prid!: string | null;
  @field('draft_message') draftMessage!: string | null;
  @date('last_thread_sync') lastThreadSync!: Date | null;
  @date('jitsi_timeout') jitsiTimeout!: Date | null;
  @field('auto_translate') autoTranslate!: boolean | null;
  @field('auto_translate_language') autoTranslateLanguage!: string;
  @field('hide_unread_status') hideUnreadStatus!: boolean | null;
  @field('disable_notifications') disableNotifications!: boolean | null;
  @field('mute_group_mentions') muteGroupMentions!: boolean | null;
  @field('desktop_notifications') desktopNotifications!: string | null;
  @field('mobile_push_notifications') mobilePushNotifications!: string | null;
  @field('audio_notifications') audioNotifications!: string | null;
  @field('audio_notification_value') audioNotificationValue!: string | null;
  @field('desktop_notification_duration') desktopNotificationDuration!: number | null;
  @field('email_notifications') emailNotifications!: string | null;
  @json('sys_mes') sysMes?: string[] | boolean;
  @json('uids', readTexts) uids?: string[];
  @json('usernames', readTexts) usernames?: string[];
  @json('visitor') visitor?: Visitor;
  @field('department_id') departmentId!: string | null;
  @json('served_by', readPerson) servedBy?: PersonRef;
  @json('livechat_data') livechatData?: Record<string, unknown>;
  @json('tags', readTexts) tags?: string[];
  @field('e2e_key') E2EKey!: string | null;
  /** The last one that the user's keys open, where the server has come to hold another that they don't. */
  @field('former_e2e_key') formerE2EKey!: string | null;
  @field('encrypted') encrypted!: boolean | null;
  @field('e2e_key_id') e2eKeyId!: string | null;
  @field('avatar_etag') avatarETag!: string | null;
  @field('team_id') teamId!: string;
  @field('team_main') teamMain!: boolean | null;

  @children('messages') messages!: Query<MessageRecord>;
  @children('threads') threads!: Query<ThreadRecord>;
  @children('thread_messages') threadMessages!: Query<ThreadMessageRecord>;
}
