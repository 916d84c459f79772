import type { Workspace } from '../../workspace/workspace';
import { addPerson, newWorkspace } from '../accounts';
import { dailyWork } from '../daily-work';
import { plantTalkingRoom } from '../planting';
import { readScript } from '../script';
import { people } from './people';
import { conversations, LONG_ROOM, rooms } from './rooms';

const LONG_ROOM_MESSAGES = 3000;

/** A small company in the middle of its working week. */
export function plantDemo(): Workspace {
  const workspace = newWorkspace('栖木家居');
  for (const person of people) addPerson(workspace, person);
  for (const { talk = '', ...plan } of [...rooms, ...conversations]) {
    const entries = plan.name === LONG_ROOM ? dailyWork(LONG_ROOM_MESSAGES) : readScript(talk);
    plantTalkingRoom(workspace, plan, entries);
  }
  return workspace;
}
