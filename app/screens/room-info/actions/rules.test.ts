/*
 * Checks which actions various kinds of room offer and which right encryption asks for, with
 * rights worked out from roles. A case names a room, the user's roles and whether they have
 * joined; mayAs turns the roles into the may function that findActions and mayEncrypt call. In the
 * table of cases the groups are compared whole and in order, so an extra or misplaced action fails
 * as much as a missing one.
 */
import { isGranted } from '@/lib/roles';

import { type ActionName, findActions, mayEncrypt } from './rules';

/**
 * Each right belongs to a single role, so a case's roles show which right let an action through.
 * There is no entry for add-user-to-any-p-room: in a private channel isGranted gets undefined for
 * it, and the plain member's case expects no addUsers from that.
 */
const PERMISSIONS: Record<string, string[]> = {
  'edit-room': ['owner'],
  'toggle-room-e2e-encryption': ['leader'],
  'add-user-to-joined-room': ['owner'],
  'add-user-to-any-c-room': ['admin'],
  'create-invite-links': ['owner'],
  'create-team': ['user'],
  'add-team-channel': ['owner'],
  'convert-team': ['owner'],
  'view-broadcast-member-list': ['owner'],
  'transfer-livechat-guest': ['livechat-agent'],
};
const mayAs =
  (...roles: string[]) =>
  (permission: string) =>
    isGranted(PERMISSIONS[permission], roles);

/**
 * The switches for teams and for channels differ, so a team's main room must come out without
 * calls while other channels have them.
 */
const settings = { Jitsi_Enabled: true, Jitsi_Enable_Teams: false, Jitsi_Enable_Channels: true };
const calls: ActionName[] = ['voiceCall', 'videoCall'];
const lists: ActionName[] = ['files', 'mentions', 'starred', 'pinned'];

/**
 * Left out, roles means ['user'] and joined means true. The expected groups are the four that
 * findActions returns, with empty ones kept as [].
 */
type Case = {
  title: string;
  room: Parameters<typeof findActions>[0]['room'];
  roles?: string[];
  joined?: boolean;
  expected: ActionName[][];
};

/**
 * No role implies another here: owners also carry 'user', because create-team is granted to that
 * role alone. The owner in the group conversation still gets no editing actions, as those need a
 * room of type c or p.
 */
const cases: Case[] = [
  {
    title: 'a conversation of two',
    room: { t: 'd', uids: ['a', 'b'] },
    expected: [calls, ['encrypted'], [...lists, 'notifications'], ['block']],
  },
  {
    title: 'a conversation with someone blocked',
    room: { t: 'd', uids: ['a', 'b'], blocker: true },
    expected: [calls, ['encrypted'], [...lists, 'notifications'], ['unblock']],
  },
  {
    title: 'a group conversation',
    room: { t: 'd', uids: ['a', 'b', 'c'] },
    roles: ['user', 'owner'],
    expected: [calls, ['encrypted'], ['members', ...lists, 'notifications'], []],
  },
  {
    title: 'a public channel that the user only looks into',
    room: { t: 'c' },
    roles: [],
    joined: false,
    expected: [calls, [], ['members', ...lists], []],
  },
  {
    title: 'the same for who may add people anywhere',
    room: { t: 'c' },
    roles: ['admin'],
    joined: false,
    expected: [calls, [], ['members', 'addUsers', ...lists], []],
  },
  {
    title: 'a plain member of a private channel',
    room: { t: 'p' },
    expected: [calls, ['encrypted'], ['members', ...lists, 'notifications'], ['leave']],
  },
  {
    title: 'a plain member of a broadcast channel',
    room: { t: 'c', broadcast: true },
    expected: [calls, [], [...lists, 'notifications'], ['leave']],
  },
  {
    title: 'the owner of a channel',
    room: { t: 'c', broadcast: true },
    roles: ['user', 'owner'],
    expected: [
      calls,
      [],
      ['members', 'addUsers', 'inviteUsers', ...lists, 'notifications', 'convertToTeam', 'moveToTeam'],
      ['leave'],
    ],
  },
  {
    title: 'the owner of a team’s channel',
    room: { t: 'c', teamId: 'x' },
    roles: ['user', 'owner'],
    expected: [
      calls,
      [],
      ['members', 'addUsers', 'inviteUsers', ...lists, 'notifications', 'convertToTeam'],
      ['leave'],
    ],
  },
  {
    title: 'the owner of a team',
    room: { t: 'p', teamId: 'x', teamMain: true },
    roles: ['user', 'owner'],
    expected: [
      [],
      ['encrypted'],
      ['members', 'addUsers', 'inviteUsers', ...lists, 'notifications', 'convertToChannel'],
      ['leave'],
    ],
  },
  {
    title: 'a plain member of a team',
    room: { t: 'c', teamId: 'x', teamMain: true },
    expected: [[], [], ['members', ...lists, 'notifications'], ['leave']],
  },
  {
    title: 'a visitor’s conversation',
    room: { t: 'l' },
    roles: ['livechat-agent'],
    expected: [calls, [], ['closeConversation', 'forward', 'returnToQueue', 'visitedPages'], []],
  },
  {
    title: 'a visitor who still waits',
    room: { t: 'l' },
    roles: ['livechat-agent'],
    joined: false,
    expected: [calls, [], [], []],
  },
];

it.each(cases)('offers for $title', ({ room, roles = ['user'], joined = true, expected }) => {
  const facts = { room, joined, may: mayAs(...roles), settings, canTranslate: false, canReturn: true };
  expect(findActions({ ...facts, hasEncryption: true })).toEqual(expected);
  // Without Jitsi settings and encryption the first two groups must be empty and the other two
  // unchanged, whatever the room.
  expect(findActions({ ...facts, settings: {}, hasEncryption: false })).toEqual([
    [],
    [],
    ...expected.slice(2),
  ]);
});

it('offers translation to members, where the server has it', () => {
  const facts = {
    room: { t: 'c' },
    may: mayAs('user'),
    settings,
    hasEncryption: false,
    canTranslate: true,
    canReturn: false,
  };
  // Only joined differs between the two calls, so membership alone must decide here.
  expect(findActions({ ...facts, joined: true }).flat()).toContain('autoTranslate');
  expect(findActions({ ...facts, joined: false }).flat()).not.toContain('autoTranslate');
});

// The table gives edit-room to owners and toggle-room-e2e-encryption to leaders, so the role that
// passes tells which right was asked for: edit-room on 3.10.9, the other on 3.11.0 and also when
// the version is null.
it.each([
  { version: '3.10.9', owner: true, leader: false },
  { version: '3.11.0', owner: false, leader: true },
  { version: null, owner: false, leader: true },
])(
  'on $version encryption is switched by owners: $owner, by leaders: $leader',
  ({ version, owner, leader }) => {
    expect(mayEncrypt(version, mayAs('owner'))).toBe(owner);
    expect(mayEncrypt(version, mayAs('leader'))).toBe(leader);
  },
);
