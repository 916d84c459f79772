/*
 * Takes requests for channels, teams and group chats from the store, makes the fitting call and
 * brings the differing answers into one shape. createRoom does what they have in common: it waits
 * for the login, stores and opens the room, and reports the end. Requests run side by side, so a
 * later one doesn't cancel an earlier one.
 */
import { put, takeEvery } from 'typed-redux-saga';

import { undoneText } from '@/lib/errorText';
import { events, logEvent } from '@/lib/log';
import { TEAM_TYPE } from '@/lib/rooms';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import {
  createChannelFailure,
  type createChannelRequest,
  createChannelSuccess,
} from '@/store/actions/createChannel';
import { setLoading } from '@/store/actions/selectedUsers';
import { CREATE_CHANNEL } from '@/store/actionTypes';
import type { CreatedRoom, NewChannel } from '@/store/types';

import type { ServerContext } from '../context';
import { createRoom } from './createRoom';

const TEAM_EXISTS = '同名群名已存在';
const CHANNEL_EXISTS = '同名项目组已存在';
const NOT_CREATED = '创建失败';

async function create({ client }: ServerContext, data: NewChannel, names: string[]): Promise<CreatedRoom> {
  if ('group' in data) {
    logEvent(events.SELECTED_USERS_CREATE_GROUP);
    return (await client.createGroupChat(names)).room;
  }
  const { type, readOnly, broadcast, encrypted } = data;
  if (data.isTeam) {
    logEvent(events.CT_CREATE, {
      type: String(type),
      readOnly: String(readOnly),
      broadcast: String(broadcast),
      encrypted: String(encrypted),
    });
    const { team } = await client.createTeam(data);
    // A team names its room `roomId` and has a type of its own. `rid` and `t` come after the
    // spread so that they win over fields of the same name.
    return { ...team, rid: team.roomId, t: team.type === TEAM_TYPE.PUBLIC ? 'c' : 'p' };
  }
  logEvent(events.CR_CREATE, { type: type ? 'private' : 'public', readOnly, broadcast, encrypted });
  const { channel, group } = await client.createChannel(data);
  // Spreading undefined adds nothing, so the room is whichever of the two the answer holds.
  // Without an `_id` the `rid` stays undefined, and createRoom ends that as a failure.
  const room = { ...channel, ...group };
  return { ...room, rid: room._id! };
}

function explain(error: unknown): string {
  // Errors other than a refusal give an empty text, match neither case and get the general words.
  const text = error instanceof Refusal ? String(error.told.error) : '';
  if (text === 'team-name-already-exists') return TEAM_EXISTS;
  // The id stands behind the server's own words.
  return /.error-duplicate-channel-name/.test(text) ? CHANNEL_EXISTS : undoneText(error, NOT_CREATED);
}

function* handleRequest({ data }: ReturnType<typeof createChannelRequest>) {
  const isGroupChat = 'group' in data;
  const isTeam = !isGroupChat && data.isTeam;
  const title = isTeam ? 'Create_Team' : 'Create_Channel';
  // Others may be picked for something else while this one waits.
  const names = store.getState().selectedUsers.users.map(({ name }) => name);
  // A group chat has no form of its own: its people are picked, and it is there.
  if (isGroupChat) yield* put(setLoading(true, data));
  yield* createRoom({
    request: data,
    create: (context) => create(context, data, names),
    onSuccess: createChannelSuccess,
    onFailure(error) {
      logEvent(isGroupChat ? events.SELECTED_USERS_CREATE_GROUP_F : events.CR_CREATE_F);
      return createChannelFailure(error, isTeam);
    },
    explain,
    title,
    subject: isGroupChat ? ['Create_Direct_Messages', names.join(', ')] : [title, data.name],
  });
  // createRoom catches its failures and doesn't throw them on, so the loading ends after a refusal
  // too.
  if (isGroupChat) yield* put(setLoading(false, data));
}

/** Makes channels, teams and group chats. */
export function* createChannelWatcher() {
  yield* takeEvery(CREATE_CHANNEL.REQUEST, handleRequest);
}
