/*
 * Fills one workspace step by step: first the people, then 3000 short rooms, then the long one,
 * and last the rooms from allKinds. People have to come first, because planting a room throws on
 * an unknown username. Names, kinds and partners follow from the loop index, so they are the same
 * on each run.
 */
import type { Workspace } from '../workspace/workspace';
import { accountNames, addPerson, newWorkspace } from './accounts';
import { allKinds } from './all-kinds';
import { dailyWork } from './daily-work';
import { people } from './demo/people';
import { madeUpName, turn } from './made-up-names';
import { leaveUnread, plantTalkingRoom } from './planting';
import { readScript } from './script';

const PEOPLE = 5000;
const ROOMS = 3000;
const MESSAGES = 6;
const LONG_ROOM = 10_000;
const MANY_UNREAD = 1000;

const cities = [
  '杭州',
  '上海',
  '成都',
  '武汉',
  '西安',
  '广州',
  '长沙',
  '青岛',
  '昆明',
  '南京',
  '厦门',
  '苏州',
];
const groups = ['客服', '仓储', '门店', '售后', '采购', '安装', '培训', '质检', '巡店', '活动'];

const greetings = [
  '交接表更新了，有空看一下',
  '明天的排班我和你换，可以吗？',
  '谢谢，问题解决了',
  '样品已经寄出，后天到',
  '会议改到下午三点',
];

/** A big company, for measuring: thousands of people and rooms, and one very long conversation. */
export function plantLarge(): Workspace {
  const workspace = newWorkspace('大型工作区');
  for (const person of people) addPerson(workspace, person);
  const staff: string[] = [];
  for (let index = 0; index < PEOPLE; index++) {
    const username = `staff${String(index + 1).padStart(4, '0')}`;
    addPerson(workspace, {
      username,
      name: madeUpName(index),
      status: index % 3 === 0 ? 'online' : 'offline',
    });
    staff.push(username);
  }

  const speakers = people.map(({ username }) => username);
  const members = [...accountNames, ...speakers];
  for (let index = 0; index < ROOMS; index++) {
    const partner = turn(staff, index);
    // Every third room, 1000 in all, is a direct one with a single greeting. The index stays below
    // the number of staff, so no partner comes up twice.
    if (index % 3 === 0) {
      const talk = `== ${index + 3}m\n${partner}: ${turn(greetings, index)}`;
      plantTalkingRoom(
        workspace,
        { name: `with-${partner}`, t: 'd', members: ['demo', partner] },
        readScript(talk),
      );
      continue;
    }
    // City and group repeat together after 60 rooms, the least common multiple of 12 and 10, so
    // the number keeps names apart: index 61 gives 上海仓储2 组.
    const fname = `${turn(cities, index)}${turn(groups, index)}${Math.floor(index / 60) + 1} 组`;
    const plan = { name: `group-${index}`, fname, t: index % 2 ? 'c' : 'p', members } as const;
    plantTalkingRoom(
      workspace,
      { ...plan, members: [...members, partner] },
      dailyWork(MESSAGES, index, index * 7),
    );
  }
  const nightShift = plantTalkingRoom(
    workspace,
    { name: 'night-shift', fname: '全国售后值班', t: 'c', members },
    dailyWork(LONG_ROOM),
  );
  // Has to follow the planting, which sets the read marks itself.
  leaveUnread(workspace, nightShift, 'demo', MANY_UNREAD);
  for (const { talk, ...plan } of allKinds(members)) plantTalkingRoom(workspace, plan, readScript(talk));
  return workspace;
}
