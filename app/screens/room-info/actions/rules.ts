/*
 * Decides what a user can do in or with a room. findActions reduces the room's record, the user's
 * rights and the server's settings and abilities to a few conditions, then filters fixed tables of
 * names by them; it sends no request and changes nothing. Each name it returns is a key of
 * ACTIONS, where the title, icon and test ID stand. Who may switch encryption is answered apart by
 * mayEncrypt, since findActions offers that entry without checking a right.
 */
import type { SubscriptionRecord } from '@/database';
import type { TextKey } from '@/i18n';
import { isGroupChat } from '@/lib/rooms';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import type { RootState } from '@/store';
import type { GlyphName } from '@/ui/CustomIcon';

/**
 * The title is a translation key, so it has to be translated before it is shown.
 */
type Action = { title: TextKey; glyph: GlyphName; testID: string };

/** All that can be done in or with a room, as the screen shows it. */
export const ACTIONS = {
  voiceCall: { title: 'Voice_call', glyph: 'phone', testID: 'room-actions-voice' },
  videoCall: { title: 'Video_call', glyph: 'camera', testID: 'room-actions-video' },
  encrypted: { title: 'Encrypted', glyph: 'encrypted', testID: 'room-actions-encrypt' },
  members: { title: 'Members', glyph: 'team', testID: 'room-actions-members' },
  addUsers: { title: 'Add_users', glyph: 'user-add', testID: 'room-actions-add-user' },
  inviteUsers: { title: 'Invite_users', glyph: 'link', testID: 'room-actions-invite-user' },
  files: { title: 'Files', glyph: 'attach', testID: 'room-actions-files' },
  mentions: { title: 'Mentions', glyph: 'mention', testID: 'room-actions-mentioned' },
  starred: { title: 'Starred', glyph: 'star', testID: 'room-actions-starred' },
  pinned: { title: 'Pinned', glyph: 'pin', testID: 'room-actions-pinned' },
  autoTranslate: { title: 'Auto_Translate', glyph: 'language', testID: 'room-actions-auto-translate' },
  notifications: { title: 'Notifications', glyph: 'notification', testID: 'room-actions-notifications' },
  convertToTeam: { title: 'Convert_to_Team', glyph: 'teams', testID: 'room-actions-convert-to-team' },
  moveToTeam: { title: 'Move_to_Team', glyph: 'channel-move-to-team', testID: 'room-actions-move-to-team' },
  convertToChannel: {
    title: 'Convert_to_Channel',
    glyph: 'channel-public',
    testID: 'room-actions-convert-channel-to-team',
  },
  closeConversation: { title: 'Close', glyph: 'close', testID: 'room-actions-close' },
  forward: { title: 'Forward', glyph: 'user-forward', testID: 'room-actions-forward' },
  returnToQueue: { title: 'Return', glyph: 'undo', testID: 'room-actions-return' },
  visitedPages: { title: 'Navigation_history', glyph: 'history', testID: 'room-actions-navigation-history' },
  block: { title: 'Block_user', glyph: 'ignore', testID: 'room-actions-block-user' },
  unblock: { title: 'Unblock_user', glyph: 'ignore', testID: 'room-actions-block-user' },
  leave: { title: 'Leave', glyph: 'logout', testID: 'room-actions-leave-channel' },
} satisfies Record<string, Action>;

/**
 * The satisfies check above keeps the literal keys, so this union follows the object. A new entry
 * there is a valid name at once, but is offered only after it also stands in one of the groups of
 * findActions.
 */
export type ActionName = keyof typeof ACTIONS;

type Facts = {
  /**
   * Fields may be absent: without t the room matches no type, and a missing flag counts as false.
   */
  room: Partial<SubscriptionRecord>;
  joined: boolean;
  /** What the user may do in this room. */
  may: (permission: string) => boolean;
  settings: RootState['settings'];
  hasEncryption: boolean;
  canTranslate: boolean;
  /** Whether the server takes visitors' conversations back into the queue. */
  canReturn: boolean;
};

/**
 * Public channels and visitors' conversations are left out, so they get no encryption entry
 * whatever hasEncryption says.
 */
const ENCRYPTABLE = ['d', 'p'];

/** What the user is offered, in groups. */
export function findActions({
  room,
  joined,
  may,
  settings,
  hasEncryption,
  canTranslate,
  canReturn,
}: Facts): ActionName[][] {
  const { t = '', teamMain, teamId, broadcast, blocker } = room;
  const isGroup = isGroupChat(room);
  const isDirect = t === 'd';
  const isChannel = t === 'c' || t === 'p';
  const hasLists = isChannel || isDirect;
  // Of one that still waits in the queue there is nothing to do but to take it.
  const isServing = t === 'l' && joined;
  // Rights to edit count in channels only; an owner in a direct group conversation gets none of
  // the conversions below.
  const isEditor = isChannel && may('edit-room');

  // Channels need a second switch besides Jitsi_Enabled: the one for teams in a team's main room,
  // the one for channels in all others, even those that belong to a team. With teams off and
  // channels on, { t: 'c', teamId: 'x' } has calls, and the same room with teamMain has none.
  const hasCalls =
    settings.Jitsi_Enabled &&
    (!isChannel || (teamMain ? settings.Jitsi_Enable_Teams : settings.Jitsi_Enable_Channels));
  // Seeing members doesn't depend on having joined. Only a broadcast channel asks for a right of
  // its own.
  const seesMembers = isGroup || (isChannel && (!broadcast || may('view-broadcast-member-list')));
  // The right for joined rooms counts only after joining, while the two for any room also work
  // from outside: with add-user-to-any-c-room, someone who merely looks into a public channel is
  // offered addUsers.
  const addsUsers =
    (isChannel && joined && may('add-user-to-joined-room')) ||
    (t === 'c' && may('add-user-to-any-c-room')) ||
    (t === 'p' && may('add-user-to-any-p-room'));

  // Groups and names come out in the order written here. The conditions are typed unknown because
  // settings and record fields pass through && unconverted; only whether they are truthy matters.
  const groups: [ActionName, unknown][][] = [
    [
      ['voiceCall', hasCalls],
      ['videoCall', hasCalls],
    ],
    [['encrypted', hasEncryption && ENCRYPTABLE.includes(t)]],
    [
      ['members', seesMembers],
      ['addUsers', addsUsers],
      ['inviteUsers', isChannel && may('create-invite-links')],
      ['files', hasLists],
      ['mentions', hasLists],
      ['starred', hasLists],
      ['pinned', hasLists],
      ['autoTranslate', hasLists && joined && canTranslate],
      ['notifications', joined && hasLists],
      ['convertToTeam', isEditor && !teamMain && may('create-team')],
      ['moveToTeam', isEditor && !teamId && may('add-team-channel')],
      ['convertToChannel', isEditor && teamMain && may('convert-team')],
      ['closeConversation', isServing],
      ['forward', isServing && may('transfer-livechat-guest')],
      ['returnToQueue', isServing && canReturn],
      ['visitedPages', isServing],
    ],
    [
      [blocker ? 'unblock' : 'block', joined && isDirect && !isGroup],
      ['leave', joined && isChannel],
    ],
  ];
  // A group with nothing to offer stays as an empty array, so the position of each group is fixed
  // and callers can rely on it.
  return groups.map((group) => group.filter(([, isOffered]) => isOffered).map(([name]) => name));
}

/** Older servers have no right of its own for it. */
export const mayEncrypt = (version: string | null | undefined, may: Facts['may']) =>
  may(
    compareServerVersion(version, '3.11.0', methods.lowerThan) ? 'edit-room' : 'toggle-room-e2e-encryption',
  );
