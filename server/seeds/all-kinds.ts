/*
 * Lists room plans together with the talk to be planted in them, as plain data without touching a
 * workspace. The caller's usernames become the members of all rooms but the direct one, which has
 * a fixed pair.
 */
import type { RoomPlan } from './planting';

/**
 * The talk is required here, so that no example can be left without a last message to show.
 */
interface Example extends RoomPlan {
  talk: string;
}

/** One room of each kind and with each kind of last message, for lists that show them differently. */
export const allKinds = (members: string[]): Example[] => [
  {
    name: 'everyone',
    id: 'GENERAL',
    fname: '全体成员',
    t: 'c',
    members,
    talk: '== 9m\nadmin: 欢迎来到大型工作区\n-- unread\nadmin: 新同事请先看公告',
  },
  ...['华东', '华南', '西南'].map((region, index): Example => {
    // One id serves as the room's name and as its team's id: the first region gives "team-0" for
    // both. With teamMain set, the room stands for the team itself.
    const id = `team-${index}`;
    const details = { teamMain: true, teamId: id };
    return {
      name: id,
      fname: `${region}大区`,
      t: 'p',
      members,
      details,
      talk: '== 50m\nadmin: 本周例会照常',
    };
  }),
  {
    name: 'return-rules',
    fname: '退换货规则怎么写更清楚',
    t: 'p',
    members,
    parent: 'group-1',
    talk: '== 40m\nagent: 先把例外情况列出来\n-- unread\nagent: 我起了个头',
  },
  { name: 'own-words', fname: '自己说的', t: 'p', members, talk: '== 8m\nsecond: 在吗？\ndemo: 你好' },
  { name: 'others-words', fname: '同事说的', t: 'p', members, talk: '== 7m\nsecond: 你好' },
  { name: 'with-muhan', t: 'd', members: ['demo', 'muhan'], talk: '== 6m\nmuhan: 你好' },
  { name: 'only-a-picture', fname: '只有图片', t: 'p', members, talk: '== 5m\nsecond: {lamp}' },
  {
    name: 'sealed',
    fname: '加密的群',
    t: 'p',
    members,
    details: { encrypted: true },
    talk: '== 4m\n* e2e second wXmPq7dK2LcRk9uV0sBf3nHtYgZaEi5oJx8=',
  },
];
