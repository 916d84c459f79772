/*
 * Assembles the demo workspace in an order that matters: first the people, then the rooms in which
 * they talk, then the service desk. The last steps look up planted rooms and messages to add
 * translations, blocks and a running call.
 */
import { deskBlocks } from '../../apps/desk-blocks';
import { DESK_USERNAME, sampleDesk } from '../../apps/sample-desk';
import { addTranslations } from '../../workspace/translations';
import type { Coordinates } from '../../workspace/types';
import type { Workspace } from '../../workspace/workspace';
import { addPerson, DAY, newWorkspace, OFFICE } from '../accounts';
import { dailyWork } from '../daily-work';
import { plantTalkingRoom, roomId } from '../planting';
import { readScript } from '../script';
import { plantDesk } from './desk';
import { friends } from './friends';
import { partners } from './partners';
import { people } from './people';
import { projects } from './projects';
import { questions } from './questions';
import { conversations, LONG_ROOM, rooms } from './rooms';

const LONG_ROOM_MESSAGES = 3000;
/** Has a video call that goes on all day. */
const CALL_ROOM = 'mist-hardware';

/** A small company in the middle of its working week. */
export function plantDemo(): Workspace {
  const workspace = newWorkspace('栖木家居');
  for (const [index, person] of people.entries()) {
    // Spreads people around the office: index 9 shares its longitude, index 0 lies 0.054 degrees
    // further west. The latitude goes through five steps, from 0 to 0.016 degrees north, and
    // starts again.
    const location: Coordinates = [OFFICE[0] + (index - 9) * 0.006, OFFICE[1] + (index % 5) * 0.004];
    addPerson(workspace, { ...person, location });
  }
  for (const person of [...partners, ...friends]) addPerson(workspace, person);
  addPerson(workspace, { username: DESK_USERNAME, name: '样机服务台', roles: ['bot'], status: 'online' });
  // The talk is split off, since the plan is passed on without it. The long room gets generated
  // messages in place of its own talk, and questions is a single plan, hence not spread.
  for (const { talk = '', ...plan } of [...rooms, ...conversations, ...projects, questions]) {
    const entries = plan.name === LONG_ROOM ? dailyWork(LONG_ROOM_MESSAGES) : readScript(talk);
    plantTalkingRoom(workspace, plan, entries);
  }
  plantDesk(workspace);
  // A colleague reads the designers' room in other languages.
  for (const message of workspace.messages.inRoom(roomId('design'))) addTranslations(message, 'zh', 'en');
  // Finds the first message by the desk's account, so the rooms must be planted by now. If there
  // is none, the blocks are left out silently.
  const notice = workspace.messages
    .inRoom(roomId('sample-room'))
    .find(({ u }) => u.username === DESK_USERNAME);
  if (notice) notice.blocks = deskBlocks(sampleDesk.id);
  const callRoom = workspace.rooms.get(roomId(CALL_ROOM));
  // Counted from the planting, so the call lasts 24 hours from then.
  if (callRoom) callRoom.jitsiTimeout = new Date(Date.now() + DAY);
  return workspace;
}
