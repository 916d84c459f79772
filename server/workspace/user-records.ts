import type { User } from './types';

/** What everybody may know about a user. A user name that was not chosen yet is left out. */
export function publicRecord(user: User) {
  const { _id, username, name, status, statusText, bio, customFields, avatarETag } = user;
  return {
    _id,
    username: username || undefined,
    name,
    status,
    statusText,
    bio,
    customFields,
    avatarETag,
    active: true,
    utcOffset: 8,
  };
}

/** What users may know about their own account. */
export function ownRecord(user: User) {
  const { emails, phone, roles, statusDefault, statusLivechat, language, preferences, createdAt } = user;
  return {
    ...publicRecord(user),
    emails,
    phone,
    roles,
    statusDefault,
    statusLivechat,
    language,
    createdAt,
    settings: { preferences },
  };
}
