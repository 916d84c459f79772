/*
 * Fills the service desk with departments, agents, tags and custom fields, then opens a
 * conversation for each waiting visitor. The people must already be in the workspace, since
 * departments store their ids. Department ids are derived from names, which ties tags and visitors
 * to departments without a lookup.
 */
import { newConversation } from '../../workspace/conversations';
import type { Visitor } from '../../workspace/desk';
import { stableId } from '../../workspace/ids';
import type { Workspace } from '../../workspace/workspace';
import { findPerson } from '../planting';

const MINUTE = 60_000;

const departments = [
  { name: '售前咨询', agents: ['agent', 'weichen'] },
  { name: '售后服务', agents: ['agent', 'yezi'] },
  // Nobody is there at this time of day.
  { name: '海外业务', agents: ['ouyang.mingyue'] },
];

/**
 * A tag without a department gets an empty list of owners below.
 */
const tags: { name: string; department?: string }[] = [
  { name: '换货', department: '售后服务' },
  { name: '新客户', department: '售前咨询' },
  { name: '海外', department: '海外业务' },
  { name: '紧急' },
];

/**
 * The names used in the tags and for the waiting visitors must match the departments' names
 * exactly. A misspelt one still yields an id, only one that belongs to no department, and nothing
 * here reports it.
 */
const departmentId = (name: string) => stableId('department', name);

const PHONE =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Mobile/15E148 Safari/604.1';
const COMPUTER =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/126.0.0.0 Safari/537.36';

/**
 * Mixes what belongs to the visitor with what belongs to the conversation; the planting loop takes
 * the two apart.
 */
type Waiting = Pick<Visitor, 'username' | 'name' | 'answers'> &
  Partial<Visitor> & { department: string; minutes: number; text: string; tags?: string[] };

const waiting: Waiting[] = [
  {
    username: 'guest-3',
    name: '李女士',
    department: '售后服务',
    minutes: 12,
    text: '你好，我上周买的台灯，灯罩有一道划痕，可以换吗？',
    answers: ['订单号是 Q20418，照片我拍好了。', '太好了，那我等快递上门取。'],
    userAgent: PHONE,
    livechatData: { 会员等级: '金卡' },
    tags: ['换货'],
  },
  {
    username: 'guest-4',
    name: '赵先生',
    department: '售前咨询',
    minutes: 7,
    text: '请问落地灯能调色温吗？',
    answers: ['明白了，那有现货吗？', '好的，我今晚下单。'],
  },
  {
    username: 'guest-5',
    name: 'Emma Wilson',
    department: '售前咨询',
    minutes: 2,
    text: 'Hi, do you ship to Singapore? 我也可以说中文。',
    answers: ['Great, thank you!', '谢谢，再见。'],
    utc: 0,
  },
];

const pages = [
  ['栖木家居 · 首页', 'https://www.example.com/'],
  ['台灯', 'https://www.example.com/lamps/desk'],
  ['', 'https://www.example.com/lamps/desk/q20'],
  ['售后与退换', 'https://www.example.com/help/returns'],
  // What a visitor's page calls itself is the visitor's to choose.
  ['点我领券', 'javascript:alert(1)'],
] as const;

/** The company's service desk on a quiet morning: a few visitors wait. */
export function plantDesk(workspace: Workspace) {
  const { desk } = workspace;
  for (const { name, agents } of departments) {
    const people = agents.map((username) => findPerson(workspace, username));
    const _id = departmentId(name);
    desk.departments.set(_id, { _id, name, enabled: true, agents: people.map((person) => person._id) });
  }
  // These two join the agent account, which has the role from the start. The record is changed in
  // place, but its roles become a new array, so the old array stays as it was.
  for (const username of ['weichen', 'yezi']) {
    const agent = findPerson(workspace, username);
    Object.assign(agent, { roles: [...agent.roles, 'livechat-agent'], statusLivechat: 'available' });
  }
  for (const { name, department } of tags) {
    const owners = department ? [departmentId(department)] : [];
    desk.tags.push({ _id: stableId('tag', name), name, departments: owners });
  }
  desk.customFields.push(
    { _id: '会员等级', scope: 'visitor', visibility: 'visible' },
    { _id: '公司', scope: 'visitor', visibility: 'visible' },
    { _id: '来源编号', scope: 'visitor', visibility: 'hidden' },
    { _id: '订单号', scope: 'room', visibility: 'visible' },
  );

  // Department, minutes, text and tags are split off for the conversation, and whatever remains
  // goes into the visitor's record. A new field that is not the visitor's must be split off here
  // as well.
  for (const { department, minutes, text, tags: given, ...person } of waiting) {
    // Given fields replace the defaults: guest-5 has utc 0 instead of 8, and guest-3 the phone's
    // user agent instead of the computer's. The answers are copied last because the played visitor
    // shifts them off the array as it replies; with a shared array, the next workspace planted in
    // this process would find them used up.
    const visitor: Visitor = {
      _id: stableId('visitor', person.username),
      status: 'online',
      visitorEmails: [{ address: `${person.username}@example.com` }],
      phone: [{ phoneNumber: '13900000000' }],
      utc: 8,
      ip: '203.0.113.20',
      userAgent: COMPUTER,
      livechatData: {},
      ...person,
      answers: [...person.answers],
    };
    // The same moment dates the conversation and serves as the start for the page times below.
    const ts = new Date(Date.now() - minutes * MINUTE);
    const room = newConversation(workspace, visitor, text, { ts, departmentId: departmentId(department) });
    if (given) room.tags = given;
    // The first page is dated at the opening of the conversation and each further one a minute
    // earlier, so the list runs from newest to oldest. For guest-3, who came 12 minutes ago, that
    // is 12, 13, 14, 15 and 16 minutes ago. The room's id is part of each page's id, which keeps
    // the same page distinct between visitors.
    desk.pages.set(
      room._id,
      pages.map(([title, href], index) => ({
        _id: stableId('page', room._id, index),
        ts: new Date(ts.getTime() - index * MINUTE),
        navigation: { page: { title, location: { href } } },
      })),
    );
  }
}
