import { createHmac } from 'node:crypto';
import { joinedRoom } from '../calls/access';
import { requireText } from '../calls/params';
import { post } from '../live/posting';
import type { Services } from './services';

/** How long a call counts as running after the last sign of life. */
const LIFE = 30_000;

/** No secret: the conferences of this server are a page that lets everybody in. */
const KEY = 'halvora-local-conference';

export function addConferences(services: Services) {
  const { calls, news } = services;

  /** Sent by those in the call, again and again; the first one announces it. */
  calls.rest('POST video-conference/jitsi.update-timeout', ({ workspace, user, body }) => {
    const { room } = joinedRoom(workspace, user, requireText(body, 'roomId'));
    const now = Date.now();
    const end = room.jitsiTimeout?.getTime() ?? 0;
    room.jitsiTimeout = new Date(Math.max(end, now + LIFE));
    if (end < now) post(services, workspace, room, user, { t: 'jitsi_call_started', msg: '' });
    else news.room(workspace, room);
    return { jitsiTimeout: room.jitsiTimeout };
  });

  calls.method('jitsi:generateAccessToken', ({ workspace, user }, rid) => {
    const { room } = joinedRoom(workspace, user, rid);
    const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({
      room: room._id,
      context: { user: { id: user._id, name: user.name } },
      exp: Math.floor(Date.now() / 1000) + 3600,
    })}`;
    return `${content}.${createHmac('sha256', KEY).update(content).digest('base64url')}`;
  });
}
