import type { Coordinates } from '../../workspace/types';
import type { Workspace } from '../../workspace/workspace';
import { addPerson, newWorkspace, OFFICE } from '../accounts';
import { dailyWork } from '../daily-work';
import { plantTalkingRoom } from '../planting';
import { readScript } from '../script';
import { people } from './people';
import { conversations, LONG_ROOM, rooms } from './rooms';

const LONG_ROOM_MESSAGES = 3000;

/** A small company in the middle of its working week. */
export function plantDemo(): Workspace {
  const workspace = newWorkspace('栖木家居');
  for (const [index, person] of people.entries()) {
    const location: Coordinates = [OFFICE[0] + (index - 9) * 0.006, OFFICE[1] + (index % 5) * 0.004];
    addPerson(workspace, { ...person, location });
  }
  for (const { talk = '', ...plan } of [...rooms, ...conversations]) {
    const entries = plan.name === LONG_ROOM ? dailyWork(LONG_ROOM_MESSAGES) : readScript(talk);
    plantTalkingRoom(workspace, plan, entries);
  }
  return workspace;
}
