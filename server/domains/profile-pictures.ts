/*
 * Sets and removes a user's picture, which arrives as a base64 data URL. Both calls go through
 * `change`, which stores the picture and announces its new tag. Room settings read their pictures
 * with `readPicture` too.
 */
import { CallError } from '../calls/errors';
import { randomId } from '../workspace/ids';
import type { User } from '../workspace/types';
import type { Services } from './services';

const DATA_URL = /^data:(image\/(?:png|jpeg|gif|webp));base64,(.+)$/s;

export function addProfilePictures({ calls, news }: Services) {
  const change = (user: User, avatar: User['avatar']) => {
    user.avatar = avatar;
    // Removal renews the tag as well, so the change shows even when no picture remains.
    user.avatarETag = randomId();
    news.ownRecord(user, { avatarETag: user.avatarETag });
    news.toEveryone('updateAvatar', { username: user.username, etag: user.avatarETag });
  };

  calls.method('setAvatarFromService', ({ user }, picture) => {
    change(user, readPicture(picture));
  });

  calls.rest('POST users.resetAvatar', ({ user }) => change(user, undefined));
}

export function readPicture(given: unknown): NonNullable<User['avatar']> {
  // A failed match leaves both parts undefined, so the one test below covers a wrong image type, a
  // missing base64 marker and empty data.
  const [, type, data] = DATA_URL.exec(String(given)) ?? [];
  if (!type || !data) throw new CallError('error-avatar-invalid-url', 'The picture must be a data URL');
  return { type, content: Buffer.from(data, 'base64') };
}
