/*
 * Registers a device under its push token for the signed-in user, and removes it again on request.
 */
import { notFound } from '../calls/errors';
import { requireText } from '../calls/params';
import { randomId } from '../workspace/ids';
import type { Services } from './services';

/** Devices are remembered with their account; nothing is ever pushed to them. */
export function addPushTokens({ calls }: Services) {
  calls.rest('POST push.token', ({ workspace, user, body }) => {
    const [value, type, appName] = ['value', 'type', 'appName'].map((name) => requireText(body, name));
    const device = { _id: randomId(), token: { [type as string]: value }, appName, userId: user._id };
    // The token is the key, so registering it again replaces the earlier entry, and the device
    // then belongs to whoever registered it last.
    workspace.devices.set(value as string, device);
    return { result: device };
  });

  calls.rest('DELETE push.token', ({ workspace, user, body }) => {
    const token = requireText(body, 'token');
    // An unknown token gives undefined, which equals no user id, so it gets the same answer as a
    // token of somebody else.
    if (workspace.devices.get(token)?.userId !== user._id) throw notFound();
    workspace.devices.delete(token);
  });
}
