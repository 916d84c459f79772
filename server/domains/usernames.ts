import { CallError } from '../calls/errors';
import type { Workspace } from '../workspace/workspace';

const ALLOWED = /^[\w.-]+$/;
/** They address everybody in a room. */
const RESERVED = ['all', 'here'];

/** A free user name, made of the Latin letters of a name where it has enough of them. */
export function suggestUsername({ users }: Workspace, name: string): string {
  const letters = name
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '.')
    .replace(/^\.|\.$/g, '');
  const base = /[a-z]{2}/.test(letters) ? letters : 'user';
  let number = base === 'user' ? 1001 : 0;
  const current = () => (number === 0 ? base : `${base}${number}`);
  while (users.named(current())) number += 1;
  return current();
}

export function checkUsername({ users }: Workspace, username: string, ownId: string) {
  if (!ALLOWED.test(username)) {
    throw new CallError('error-invalid-username', '用户名只能包含字母、数字、点、横线和下划线', {
      plain: true,
    });
  }
  const holder = users.named(username);
  if (RESERVED.includes(username.toLowerCase()) || (holder && holder._id !== ownId)) {
    throw new CallError('error-field-unavailable', `用户名 ${username} 已被使用`, { plain: true });
  }
}
