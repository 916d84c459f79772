/*
 * Decides what a user may do by comparing role ids. The tables below are the starting state, and
 * each Permissions object copies them into maps of its own, so a change to its records reaches
 * neither the tables nor another object. A check joins the roles a user holds everywhere with
 * those of one subscription and looks for any that the permission lists.
 */
import type { Subscription, User } from './types';

export interface Permission {
  _id: string;
  roles: string[];
  _updatedAt: Date;
}

export interface Role {
  _id: string;
  name: string;
  description: string;
  /** Held everywhere, or in single rooms. */
  scope: 'Users' | 'Subscriptions';
}

const roles: Role[] = [
  { _id: 'admin', name: 'admin', description: '管理员', scope: 'Users' },
  { _id: 'user', name: 'user', description: '', scope: 'Users' },
  { _id: 'livechat-agent', name: 'livechat-agent', description: '客服', scope: 'Users' },
  { _id: 'livechat-manager', name: 'livechat-manager', description: '客服主管', scope: 'Users' },
  { _id: 'owner', name: 'owner', description: '所有者', scope: 'Subscriptions' },
  { _id: 'moderator', name: 'moderator', description: '主持人', scope: 'Subscriptions' },
  { _id: 'leader', name: 'leader', description: '负责人', scope: 'Subscriptions' },
];

/**
 * No role includes another, so each list has to name the higher roles as well: without 'owner' in
 * MODERATOR, an owner could not pin a message.
 */
const ADMIN = ['admin'];
const OWNER = ['admin', 'owner'];
const MODERATOR = ['admin', 'owner', 'moderator'];
const EVERYONE = ['admin', 'user'];

/**
 * An id that is missing here is refused to everybody, admins included, because allows answers
 * false for a permission it can't find.
 */
const holders: Record<string, string[]> = {
  'add-team-channel': MODERATOR,
  'add-user-to-any-c-room': ADMIN,
  'add-user-to-any-p-room': ADMIN,
  'add-user-to-joined-room': MODERATOR,
  'archive-room': OWNER,
  'auto-translate': EVERYONE,
  'convert-team': OWNER,
  'create-c': EVERYONE,
  'create-d': EVERYONE,
  'create-invite-links': MODERATOR,
  'create-p': EVERYONE,
  'create-team': EVERYONE,
  'delete-c': OWNER,
  'delete-message': MODERATOR,
  'delete-p': OWNER,
  'delete-team': OWNER,
  'edit-message': MODERATOR,
  'edit-privileged-setting': ADMIN,
  'edit-room': MODERATOR,
  'edit-team-channel': MODERATOR,
  'edit-team-member': MODERATOR,
  'force-delete-message': OWNER,
  'mute-user': MODERATOR,
  'pin-message': MODERATOR,
  'post-readonly': MODERATOR,
  'remove-team-channel': MODERATOR,
  'remove-user': MODERATOR,
  'set-leader': OWNER,
  'set-moderator': OWNER,
  'set-owner': OWNER,
  'set-react-when-readonly': OWNER,
  'set-readonly': OWNER,
  'start-discussion': EVERYONE,
  'toggle-room-e2e-encryption': OWNER,
  'transfer-livechat-guest': ['admin', 'livechat-manager', 'livechat-agent'],
  'unarchive-room': OWNER,
  'view-all-team-channels': OWNER,
  'view-all-teams': ADMIN,
  'view-broadcast-member-list': MODERATOR,
  'view-privileged-setting': ADMIN,
  'view-room-administration': ADMIN,
  'view-statistics': ADMIN,
  'view-user-administration': ADMIN,
  'access-permissions': ADMIN,
};

/** Which roles may do what. */
export class Permissions {
  private byId = new Map<string, Permission>();
  private roles = new Map(roles.map((role) => [role._id, { ...role }]));

  constructor(at: Date) {
    for (const [_id, held] of Object.entries(holders)) {
      // Many permissions share one array above. The copy lets the roles of one be changed without
      // changing the others.
      this.byId.set(_id, { _id, roles: [...held], _updatedAt: at });
    }
  }

  all(): Permission[] {
    return [...this.byId.values()];
  }

  get(id: string): Permission | undefined {
    return this.byId.get(id);
  }

  /** Roles held in a room count for that room only. */
  allows(id: string, user: User, subscription?: Subscription): boolean {
    // For a user with the role 'user' who is 'moderator' in the given subscription, 'pin-message'
    // is allowed and 'delete-c' is not. Without the subscription both are refused, so callers must
    // pass the one for the room in question.
    const held = [...user.roles, ...(subscription?.roles ?? [])];
    return this.byId.get(id)?.roles.some((role) => held.includes(role)) ?? false;
  }

  allRoles(): Role[] {
    return [...this.roles.values()];
  }

  role(id: string): Role | undefined {
    return this.roles.get(id);
  }

  /**
   * Takes the role off the list only. The permissions that name it stay as they are, and allows
   * doesn't consult this list.
   */
  removeRole(id: string) {
    this.roles.delete(id);
  }
}
