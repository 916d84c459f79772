/*
 * Builds the base on which seeds stand: a workspace with the fixed accounts, the support account
 * and the web pages. Further people are added through the same function, which derives ids from
 * usernames. That is why a record can name its inviter before or without looking that person up.
 */
import { stableId } from '../workspace/ids';
import type { Coordinates, Status, User } from '../workspace/types';
import { digest } from '../workspace/users';
import { Workspace } from '../workspace/workspace';
import { webPages } from './web-pages';

export interface Person extends Partial<User> {
  username: string;
  name: string;
  statusText?: string;
  status?: Status;
}

/**
 * Digested once and shared by the fixed accounts.
 */
const PASSWORD = digest('halvora-demo');

const FIRST_PHONE = 13800000001;
export const OFFICE: Coordinates = [120.1551, 30.2741];

/** Accounts to sign in with; every seed has them, under the same ids. */
const accounts: Person[] = [
  { username: 'demo', name: '林晓舟', bio: '产品经理' },
  { username: 'second', name: '周可', bio: '设计师', invitedBy: stableId('user', 'demo') },
  { username: 'admin', name: '陈立群', bio: '行政与系统管理', roles: ['user', 'admin'] },
  {
    username: 'agent',
    name: '苏晴',
    bio: '客服主管',
    roles: ['user', 'livechat-agent'],
    statusLivechat: 'available',
    invitedBy: stableId('user', 'admin'),
  },
  { username: 'secure', name: '顾安', bio: '信息安全', hasAuthenticator: true },
];

/** The operator's customer service, with which the app opens a conversation. */
const SUPPORT: Person = { username: '11006', name: '客服', bio: '有问题随时找我们', status: 'online' };

export const accountNames = accounts.map(({ username }) => username);

export const DAY = 24 * 60 * 60 * 1000;

/** A workspace that holds nothing but the accounts. */
export function newWorkspace(siteName: string): Workspace {
  // Lies before the 380 days that people's accounts are dated back, so nobody is older than the
  // workspace.
  const foundedAt = new Date(Date.now() - 400 * DAY);
  const workspace = new Workspace({ Site_Name: siteName, uniqueID: stableId('site', siteName) }, foundedAt);
  for (const [index, account] of accounts.entries()) {
    // The place in the list decides the phone number and the position: index 0 gets the first
    // number at the office, index 2 the third number and 0.004 degrees further east. Reordering
    // the list therefore changes the numbers, while the ids stay.
    addPerson(workspace, {
      passwordDigest: PASSWORD,
      phone: String(FIRST_PHONE + index),
      location: [OFFICE[0] + index * 0.002, OFFICE[1]],
      ...account,
    });
  }
  addPerson(workspace, SUPPORT);
  for (const [address, page] of Object.entries(webPages())) workspace.webPages.set(address, page);
  return workspace;
}

export function addPerson(workspace: Workspace, person: Person): User {
  // The person's own fields come last and replace these defaults whole. Someone given an empty
  // customFields thus has neither company nor title, and a key that is present but undefined also
  // wins over its default.
  return workspace.users.add({
    _id: stableId('user', person.username),
    emails: [{ address: `${person.username}@example.com`, verified: true }],
    createdAt: new Date(Date.now() - 380 * DAY),
    customFields: { company: '栖木家居', title: person.bio ?? '' },
    ...person,
  });
}
