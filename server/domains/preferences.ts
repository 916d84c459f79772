/*
 * Reads and changes the caller's own preferences, and passes on what was changed through `news`.
 */
import { notAllowed } from '../calls/errors';
import { asRecord } from '../calls/params';
import type { Services } from './services';

export function addPreferences({ calls, news }: Services) {
  calls.rest('GET users.getPreferences', ({ user }) => ({ preferences: user.preferences }));

  calls.rest('POST users.setPreferences', ({ user, body }) => {
    if (body.userId !== undefined && body.userId !== user._id) throw notAllowed();
    const given = asRecord(body.data);
    // A shallow merge: keys that were not sent keep their values, while a nested object replaces
    // the former one whole.
    user.preferences = { ...user.preferences, ...given };
    if (typeof given.language === 'string') user.language = given.language;
    // Only the keys that were sent are announced, as flat paths: `language` becomes
    // `settings.preferences.language`.
    const diff = Object.entries(given).map(([key, value]) => [`settings.preferences.${key}`, value]);
    news.userData(user, Object.fromEntries(diff));
    return { user: { _id: user._id, settings: { preferences: user.preferences } } };
  });
}
