/*
 * Holds the types of messages that are shown as information and turns them into text, along with
 * helpers for counts and translations. A type is looked up in a table that gives the text's key
 * and the placeholder that the message's content fills. The two role changes are handled before
 * the table. The row and its context use the list of types to tell such messages from those that
 * can be acted on.
 */
import i18n, { type TextKey } from '@/i18n';
import { name } from '@/lib/shapes';

/** Types of messages that the server writes itself, and that show as one line of information. */
export const SYSTEM_MESSAGES = [
  'r',
  'au',
  'ru',
  'ul',
  'uj',
  'ut',
  'rm',
  'user-muted',
  'user-unmuted',
  'message_pinned',
  'subscription-role-added',
  'subscription-role-removed',
  'room_changed_description',
  'room_changed_announcement',
  'room_changed_topic',
  'room_changed_privacy',
  'room_changed_avatar',
  'message_snippeted',
  'thread-created',
  'room_e2e_enabled',
  'room_e2e_disabled',
];

/**
 * The table of texts below must have an entry for each of these, or the line would end after the
 * author's name.
 */
export const SYSTEM_MESSAGE_TYPES = {
  MESSAGE_REMOVED: 'rm',
  MESSAGE_PINNED: 'message_pinned',
  MESSAGE_SNIPPETED: 'message_snippeted',
  USER_JOINED_CHANNEL: 'uj',
  USER_JOINED_DISCUSSION: 'ut',
  USER_LEFT_CHANNEL: 'ul',
};

/** Their text goes on from the author's name. */
export const SYSTEM_MESSAGE_TYPES_WITH_AUTHOR_NAME = Object.values(SYSTEM_MESSAGE_TYPES);

export const BUTTON_HIT_SLOP = { top: 4, right: 4, bottom: 4, left: 4 };

/** What a message's button counts. */
export const DISCUSSION = 'discussion';
export const THREAD = 'thread';

/**
 * The fields may be missing or null, as only some types use the role or the content.
 */
type SystemMessage = {
  type?: string | null;
  role?: string | null;
  /** Names who was added, removed or muted, or is the room's new name, topic and so on. */
  msg?: string | null;
  author?: { username?: string };
};

/** The text of each type, and the name that `msg` has in it. */
const TEXTS = new Map<string, [key: TextKey, msgIs?: string]>([
  ['rm', ['Message_removed']],
  ['uj', ['Has_joined_the_channel']],
  ['ut', ['Has_joined_the_conversation']],
  ['ul', ['Has_left_the_channel']],
  ['r', ['Room_name_changed', 'name']],
  ['message_pinned', ['Message_pinned']],
  ['message_snippeted', ['Created_snippet']],
  ['jitsi_call_started', ['Started_call']],
  ['ru', ['User_removed_by', 'userRemoved']],
  ['au', ['User_added_by', 'userAdded']],
  ['user-muted', ['User_muted_by', 'userMuted']],
  ['user-unmuted', ['User_unmuted_by', 'userUnmuted']],
  ['room_changed_description', ['Room_changed_description', 'description']],
  ['room_changed_announcement', ['Room_changed_announcement', 'announcement']],
  ['room_changed_topic', ['Room_changed_topic', 'topic']],
  ['room_changed_privacy', ['Room_changed_privacy', 'type']],
  ['room_changed_avatar', ['Room_changed_avatar']],
  ['room_e2e_disabled', ['This_room_encryption_has_been_disabled_by__username_']],
  ['room_e2e_enabled', ['This_room_encryption_has_been_enabled_by__username_']],
]);

/**
 * Gives an empty string for an unknown type, and for 'thread-created', which is in the list above
 * but has no text.
 */
export function getInfoMessage({ type, role, msg, author }: SystemMessage): string {
  const username = author?.username;
  if (type === 'subscription-role-added') return `${msg} was set ${role} by ${username}`;
  if (type === 'subscription-role-removed') return `${msg} is no longer ${role} by ${username}`;
  // A Map finds only its own entries, so a type such as 'constructor' yields nothing, where a
  // plain object would return an inherited function.
  const [key, msgIs] = TEXTS.get(type ?? '') ?? [];
  // For 'ru' with the content alice and the author bob, bob is passed as both userBy and username,
  // and alice goes in as userRemoved. Types without a second entry add no such value.
  return key ? i18n.t(key, { userBy: username, username, ...(msgIs && { [msgIs]: name(msg) }) }) : '';
}

export function formatMessageCount(
  count: number | null | undefined,
  kind: typeof DISCUSSION | typeof THREAD,
): string | undefined {
  const isDiscussion = kind === DISCUSSION;
  // Null, undefined, zero and negative counts end here: a discussion says that it is empty, a
  // thread has no label at all.
  if (!count || count < 1) return isDiscussion ? i18n.t('No_messages_yet') : undefined;
  const [one, many] = isDiscussion ? (['message', 'messages'] as const) : (['reply', 'replies'] as const);
  // The number is capped but the word follows the real count, so 1 takes the singular and 1000
  // reads +999 with the plural.
  return `${count > 999 ? '+999' : count} ${i18n.t(count === 1 ? one : many)}`;
}

type Translated = { translations?: { language: string; value: string }[] | null };

/**
 * Undefined when no language is given or none of the translations matches it exactly, so the
 * caller can fall back to the original text.
 */
export const getMessageTranslation = (
  { translations }: Translated,
  language: string | null | undefined,
): string | undefined =>
  language ? translations?.find((translation) => translation.language === language)?.value : undefined;
