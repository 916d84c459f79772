import { call, put, takeEvery } from 'typed-redux-saga';

import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { Failure } from '@/platform/failure';
import { type closeRoom, type forwardRoom, removedRoom, type returnRoom } from '@/store/actions/room';
import { ROOM } from '@/store/actionTypes';

import { getContext, isCurrent, type ServerContext } from '../context';
import { leaveScreens } from '../rooms/openScreens';
import { removeRoom, watchLoss } from '../rooms/storeRooms';

type Close = ReturnType<typeof closeRoom>;
type Forward = ReturnType<typeof forwardRoom>;
type Return = ReturnType<typeof returnRoom>;

/** Has the server do it, and takes the agent back to the rooms list when it is done. */
function giveUp<Request extends { rid: string }>(
  ask: (client: ServerContext['client'], request: Request) => Promise<unknown>,
) {
  return function* handle(request: Request) {
    const context = getContext();
    const { rid } = request;
    const tellIfGone = context && watchLoss(context, rid);
    try {
      if (context) {
        yield* call(ask, context.client, request);
        if (isCurrent(context)) leaveScreens([rid]);
        // The server tells of it as well, but not to a device whose connection is just being renewed.
        yield* call(() => removeRoom(context, rid).catch(logError));
      }
    } catch (error) {
      if (context && isCurrent(context) && !tellIfGone?.()) showFailure(error);
    }
    yield* put(removedRoom(rid));
  };
}

async function forward(client: ServerContext['client'], { transferData }: Forward) {
  const isTaken = await client.forwardLivechat(transferData);
  if (!isTaken) throw new Failure('No_available_agents_to_transfer');
}

/** Ends an agent's part in visitors' conversations. */
export function* conversationWatcher() {
  yield* takeEvery(
    ROOM.CLOSE,
    giveUp<Close>((client, { rid, comment }) => client.closeLivechat(rid, comment)),
  );
  yield* takeEvery(ROOM.FORWARD, giveUp(forward));
  yield* takeEvery(
    ROOM.RETURN,
    giveUp<Return>((client, { rid }) => client.returnLivechat(rid)),
  );
}
