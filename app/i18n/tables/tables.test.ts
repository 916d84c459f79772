/*
 * Checks the table of each selectable language against the Chinese one and against what is settled
 * for that language. One test pins the number of shared keys, two go through each table for wrong
 * placeholders and for empty or malformed texts, and the last compares the keys of the languages
 * that have a line in `FURTHER_LANGUAGES`. Tables come from the same `file` functions that the app
 * uses, so the imports are tried as well. The comparisons collect the offending entries and expect
 * none, so a failure names the keys at fault.
 */
import { LANGUAGES } from '../languages';
import type { TextKey, TextTable } from './chinese';
import { editionLabels } from './chinese/editionLabels';
import { labels } from './chinese/labels';
import { serverErrors } from './chinese/serverErrors';
import { arabic } from './settled/arabic';
import { dutch } from './settled/dutch';
import { french } from './settled/french';
import { german } from './settled/german';
import { italian } from './settled/italian';
import { japanese } from './settled/japanese';
import { portugueseBrazil } from './settled/portugueseBrazil';
import { portuguesePortugal } from './settled/portuguesePortugal';
import { russian } from './settled/russian';
import type { Placeholders, Settled } from './settled/settled';
import { spanish } from './settled/spanish';
import { turkish } from './settled/turkish';

/** What the callers of `t` pass to each text that takes values. For a new text, the Chinese one settles it. */
const PLACEHOLDERS: Placeholders = {
  After_seconds_set_by_admin: ['seconds'],
  Are_you_sure_you_want_to_leave_the_room: ['room'],
  Converted_meanwhile: ['name'],
  Do_you_really_want_to_key_this_room_question_mark: ['key'],
  Call_offered: ['room', 'server'],
  'error-action-not-allowed': ['action'],
  'error-archived-duplicate-name': ['room_name'],
  'error-avatar-invalid-url': ['url'],
  'error-avatar-url-handling': ['url', 'username'],
  'error-duplicate-channel-name': ['channel_name'],
  'error-email-send-failed': ['message'],
  'error-field-unavailable': ['field'],
  'error-input-is-not-a-valid-field': ['field', 'input'],
  'error-invalid-email': ['email'],
  'error-invalid-room-name': ['room_name'],
  'error-invalid-room-type': ['type'],
  'error-the-field-is-required': ['field'],
  'error-too-many-requests': ['seconds'],
  File_limit: ['size'],
  Group_text_failed: ['n', 'names'],
  Hide_type_messages: ['type'],
  Invalid_server_version: ['currentVersion', 'minVersion'],
  Local_authentication_unlock_with_label: ['label'],
  Login_by_link: ['server'],
  Login_by_page: ['page', 'server'],
  Login_elsewhere: ['server', 'service'],
  Max_number_of_users_allowed_is_number: ['maxUsers'],
  Message_accessibility: ['message', 'time', 'user'],
  N_channels: ['n'],
  N_new_messages: ['n'],
  N_people_reacted: ['n'],
  N_users: ['n'],
  N_uses: ['n'],
  No_label_provided: ['label'],
  Not_in_chat_any_more: ['name'],
  Not_in_room_any_more: ['channel'],
  Not_ZN_Server: ['contact'],
  Not_received_by: ['names'],
  Passcode_app_locked_subtitle: ['timeLeft'],
  Receive_notifications_from: ['name'],
  Refused_because: ['reason'],
  Removing_user_from_this_team: ['user'],
  Review_app_desc: ['store'],
  Review_app_unable_store: ['store'],
  Room_changed_announcement: ['announcement', 'userBy'],
  Room_changed_avatar: ['userBy'],
  Room_changed_description: ['description', 'userBy'],
  Room_changed_privacy: ['type', 'userBy'],
  Room_changed_topic: ['topic', 'userBy'],
  Room_name_changed: ['name', 'userBy'],
  Seconds: ['second'],
  Server_version: ['version'],
  Sorting_by: ['key'],
  Started_call: ['userBy'],
  The_user_will_be_able_to_type_in_roomName: ['roomName'],
  The_user_will_be_removed_from_s: ['s'],
  The_user_wont_be_able_to_type_in_roomName: ['roomName'],
  There_was_an_error_while_action: ['action'],
  This_room_encryption_has_been_disabled_by__username_: ['username'],
  This_room_encryption_has_been_enabled_by__username_: ['username'],
  User__username__is_now_a_leader_of__room_name_: ['room_name', 'username'],
  User__username__is_now_a_moderator_of__room_name_: ['room_name', 'username'],
  User__username__is_now_a_owner_of__room_name_: ['room_name', 'username'],
  User__username__removed_from__room_name__leaders: ['room_name', 'username'],
  User__username__removed_from__room_name__moderators: ['room_name', 'username'],
  User__username__removed_from__room_name__owners: ['room_name', 'username'],
  User_added_by: ['userAdded', 'userBy'],
  User_has_been_key: ['key'],
  User_has_been_removed_from_s: ['s'],
  User_is_no_longer_role_by_: ['role', 'user', 'userBy'],
  User_muted_by: ['userBy', 'userMuted'],
  User_removed_by: ['userBy', 'userRemoved'],
  User_sent_an_attachment: ['user'],
  User_unmuted_by: ['userBy', 'userUnmuted'],
  User_was_set_role_by_: ['role', 'user', 'userBy'],
  Version_no: ['version'],
  Websocket_disabled: ['contact'],
  Yes_action_it: ['action'],
  You_are_leaving_the_team: ['team'],
  You_were_removed_from_channel: ['channel'],
  Your_invite_link_will_expire_after__usesLeft__uses: ['usesLeft'],
  Your_invite_link_will_expire_on__date__: ['date'],
  Your_invite_link_will_expire_on__date__or_after__usesLeft__uses: ['date', 'usesLeft'],
};

/** Names and phrases of the Chinese edition alone: no other language has them. */
const CHINESE_ONLY: TextKey[] = [
  'capital_for_project',
  'Contacts',
  'Discover',
  'Home',
  'invite_friend',
  'Mobile',
  'Mobile_Verify',
  'my_company',
  'my_inviter',
  'my_post',
  'my_teams',
  'my_title',
  'my_view',
  'Not_Broadcast_Channel',
  'Not_Broadcast_Team',
  'Open_Channel',
  'Open_Team',
  'project_for_capital',
  'project_for_cooperation',
  'Read_Write_Channel',
  'Read_Write_Team',
  'report_center',
  'Tap_to_send',
  'UserInfo',
  'Verify_code',
  'Verify_title',
];

/** The languages that are complete. What a new one lacks shows in Chinese until it has a line here. */
const FURTHER_LANGUAGES: Record<string, Settled> = {
  de: german,
  'es-ES': spanish,
  fr: french,
  'pt-BR': portugueseBrazil,
  'pt-PT': portuguesePortugal,
  ru: russian,
  nl: dutch,
  it: italian,
  ja: japanese,
  ar: arabic,
  tr: turkish,
};

/**
 * The names between double braces, sorted because a translation may put them in another order:
 * "{{userBy}}: {{topic}}" gives ['topic', 'userBy']. The expected lists aren't sorted anywhere, so
 * they have to be written in that order. Repeats stay, so a text that uses a name twice doesn't
 * match a list that has it once.
 */
const placeholdersOf = (text: string): string[] =>
  Array.from(text.matchAll(/\{\{(\w+)\}\}/g), ([, name]) => name ?? '').sort();

test('no text that all languages share is missing', () => {
  // The key comparison further down takes its shared keys from these same two objects, so a key
  // deleted here would go unnoticed there. The fixed count catches that, and has to be changed
  // along with each key added or removed. A key found in both objects counts once.
  expect(Object.keys({ ...serverErrors, ...labels })).toHaveLength(779);
});

test.each(LANGUAGES)('$value: every text takes the values that callers pass', async ({ value, file }) => {
  // `await` takes a table and a promise alike, so the bundled languages need no case of their own.
  const entries = Object.entries(await file()) as [TextKey, string][];
  // An empty table would give two empty lists below, and those would match.
  expect(entries.length).toBeGreaterThan(0);
  // A language's own list replaces the common one for that key and isn't merged with it: for 'de',
  // 'error-duplicate-channel-name' expects just ['room_name']. A language without a line, such as
  // 'zh-TW', adds nothing here and is held to the common names.
  const placeholders = { ...PLACEHOLDERS, ...FURTHER_LANGUAGES[value]?.placeholders };
  // A key without a list is measured by the edition's own text, and one that isn't there either
  // must have no placeholders. So a new server error or label that takes a value needs a line in
  // `PLACEHOLDERS`, or this fails even for the Chinese table.
  const expected = entries.map(([key]) => [
    key,
    placeholders[key] ?? placeholdersOf((editionLabels as TextTable)[key] ?? ''),
  ]);
  // The key stands beside its names so that a mismatch shows which text it belongs to.
  expect(entries.map(([key, text]) => [key, placeholdersOf(text)])).toEqual(expected);
});

test.each(LANGUAGES)('$value: no text is empty or holds a broken placeholder', async ({ file }) => {
  // Well-formed placeholders are taken out first, so a brace that remains belongs to a broken one.
  // "{{name}" stays whole and is reported, and so is "{{ name }}", since the pattern allows no
  // spaces. `t` fills by the same pattern and would show such a text with its braces.
  const broken = Object.entries(await file()).filter(
    ([, text]) => !text.trim() || /[{}]/.test(text.replace(/\{\{\w+\}\}/g, '')),
  );
  expect(broken).toEqual([]);
});

/**
 * Leaves out 'en', 'zh-CN' and 'zh-TW', which have no line there. It also makes sure that the
 * lookup by `value` in the test below finds an entry.
 */
const further = LANGUAGES.filter(({ value }) => value in FURTHER_LANGUAGES);

test.each(further)('$value: loses no text, and has none that nobody knows', async ({ value, file }) => {
  const table = await file();
  // Being listed permits a gap but doesn't demand one, so a translator can add such a text without
  // touching the lists.
  const mayLack = new Set<string>([...CHINESE_ONLY, ...FURTHER_LANGUAGES[value]!.lacks]);
  const shared = Object.keys({ ...serverErrors, ...labels });
  // Keeps the shared keys that are neither translated nor excused. At run time such a gap would
  // show the Chinese text.
  expect(shared.filter((key) => !(key in table) && !mayLack.has(key))).toEqual([]);
  // Edition labels are known but not shared: a language may translate them and isn't asked to.
  const known = new Set([...shared, ...Object.keys(editionLabels)]);
  // Catches a misspelt key, or one that has been dropped from the Chinese objects but is still in
  // a translation.
  expect(Object.keys(table).filter((key) => !known.has(key))).toEqual([]);
  // What the user wrote follows right behind it.
  expect(table.You_colon).toMatch(/\S $/);
});
