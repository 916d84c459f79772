/*
 * Describes the roles of a room's members as a table, so that one piece of code can handle them
 * alike. Each entry joins its title and icon with the call that changes the role and the texts for
 * a role given or taken.
 */
import type { ChatClient } from '@/client/ChatClient';
import type { RoomType, ServerUser } from '@/client/operations/types';
import type { TextKey } from '@/i18n';
import type { GlyphName } from '@/ui/CustomIcon';

type Change = { roomId: string; t: RoomType; userId: ServerUser['_id'] };

type Role = {
  id: 'owner' | 'leader' | 'moderator';
  title: TextKey;
  icon: GlyphName;
  /**
   * Hides that the client has a separate method for each role, with a flag of a different name.
   * For the owner, isGiven true adds isOwner: true to a copy of the change.
   */
  set(client: ChatClient, change: Change, isGiven: boolean): Promise<unknown>;
  given: TextKey;
  taken: TextKey;
};

/** What a member can be made in a room. */
export const ROLES: Role[] = [
  {
    id: 'owner',
    title: 'Owner',
    icon: 'shield-check',
    set: (client, change, isOwner) => client.toggleRoomOwner({ ...change, isOwner }),
    given: 'User__username__is_now_a_owner_of__room_name_',
    taken: 'User__username__removed_from__room_name__owners',
  },
  {
    id: 'leader',
    title: 'Leader',
    icon: 'shield-alt',
    set: (client, change, isLeader) => client.toggleRoomLeader({ ...change, isLeader }),
    given: 'User__username__is_now_a_leader_of__room_name_',
    taken: 'User__username__removed_from__room_name__leaders',
  },
  {
    id: 'moderator',
    title: 'Moderator',
    icon: 'shield',
    set: (client, change, isModerator) => client.toggleRoomModerator({ ...change, isModerator }),
    given: 'User__username__is_now_a_moderator_of__room_name_',
    taken: 'User__username__removed_from__room_name__moderators',
  },
];
