/*
 * Lets clients read permissions and roles, and lets users who hold `access-permissions` change
 * them. Every write alters the records in `workspace.permissions` first and then announces the
 * result, permissions through `news` and roles on the `stream-roles` stream. Both role writes
 * obtain their role from `editableRole`, which also checks the right.
 */
import { notAllowed, notFound } from '../calls/errors';
import { asRecord, updatedSince } from '../calls/params';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

export function addPermissions({ calls, news, streams }: Services) {
  calls.rest('GET permissions.listAll', ({ workspace, query }) => {
    const since = updatedSince(query);
    const all = workspace.permissions.all();
    // With a time given, only permissions changed strictly after it are sent; without one the
    // whole list goes out.
    return { update: since ? all.filter(({ _updatedAt }) => _updatedAt > since) : all, delete: [] };
  });

  calls.rest('POST permissions.update', ({ workspace: { permissions }, user, body }) => {
    if (!permissions.allows('access-permissions', user)) throw notAllowed();
    const given = Array.isArray(body.permissions) ? body.permissions.map(asRecord) : [];
    // All entries are resolved before the first is changed, so one unknown id or missing role list
    // refuses the request with nothing altered.
    const changes = given.map(({ _id, roles }) => {
      const permission = permissions.get(String(_id));
      if (!permission || !Array.isArray(roles)) throw notFound(`There is no permission "${_id}"`);
      return { permission, roles: roles.map(String) };
    });
    for (const { permission, roles } of changes) {
      Object.assign(permission, { roles, _updatedAt: new Date() });
      news.toEveryone('permissions-changed', 'updated', permission);
    }
    return { permissions: permissions.all() };
  });

  calls.rest('GET roles.list', ({ workspace }) => ({ roles: workspace.permissions.allRoles() }));

  calls.rest('POST roles.update', ({ workspace, user, body }) => {
    const role = editableRole(workspace, user, body.roleId);
    role.description = String(body.description ?? '');
    streams.emit('stream-roles', 'roles', { type: 'changed', ...role });
    return { role };
  });

  calls.rest('POST roles.delete', ({ workspace, user, body }) => {
    const role = editableRole(workspace, user, body.roleId);
    workspace.permissions.removeRole(role._id);
    // The role object is still held here after its removal, so the notice can carry its fields.
    streams.emit('stream-roles', 'roles', { type: 'removed', ...role });
  });
}

function editableRole({ permissions }: Workspace, user: User, id: unknown) {
  // Asked before the role is looked up, so a user without the right gets the same refusal whether
  // or not the role exists.
  if (!permissions.allows('access-permissions', user)) throw notAllowed();
  const role = permissions.role(String(id));
  if (!role) throw notFound(`There is no role "${id}"`);
  return role;
}
