/*
 * Lists settings, narrowed by an id query and cut into pages, and lets privileged users change a
 * single value. A change is written into the setting that was looked up, and that same object is
 * then sent to clients on stream-notify-all.
 */
import { CallError, notAllowed } from '../calls/errors';
import { page } from './paging';
import type { Services } from './services';

export function addSettings({ calls, streams }: Services) {
  calls.openRest('GET settings.public', ({ workspace, query, origin }) => {
    const wanted = wantedIds(query.get('query'));
    // Site_Url is answered with the request's origin in a copy, so the stored value stays as it
    // is.
    const settings = workspace.settings
      .all()
      .filter(({ _id }) => !wanted || wanted.includes(_id))
      .map((setting) => (setting._id === 'Site_Url' ? { ...setting, value: origin } : setting));
    const { part, ...numbers } = page(settings, query);
    return { settings: part, ...numbers };
  });

  calls.rest('POST settings/:id', ({ workspace, user, path, body }) => {
    if (!workspace.permissions.allows('edit-privileged-setting', user)) throw notAllowed();
    const setting = workspace.settings.get(path.id ?? '');
    // The new value must have the old one's type: a boolean setting refuses the text "true".
    if (!setting || typeof body.value !== typeof setting.value) {
      throw new CallError('error-invalid-setting', 'There is no such setting with such a value');
    }
    setting.value = body.value as typeof setting.value;
    setting._updatedAt = new Date();
    streams.emit('stream-notify-all', 'public-settings-changed', 'updated', setting);
  });
}

/** Reads {"_id": "Site_Name"} and {"_id": {"$in": ["Site_Name", ...]}}; no query asks for every setting. */
function wantedIds(text: string | null): string[] | undefined {
  if (!text) return undefined;
  let id: unknown;
  try {
    id = JSON.parse(text)?._id;
  } catch {
    throw new CallError('error-invalid-query', `Invalid query parameter provided: "${text}"`);
  }
  const ids = typeof id === 'string' ? [id] : (id as { $in?: unknown } | undefined)?.$in;
  // A query such as {} has no _id and passes as no filter; {"_id": 5} has neither form and is
  // refused.
  if (id !== undefined && !Array.isArray(ids)) {
    throw new CallError('error-invalid-query', `Unsupported query: "${text}"`);
  }
  return ids as string[] | undefined;
}
