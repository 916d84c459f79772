/*
 * Checks which single line findHeaderLine picks for given facts, and how joinNames puts names
 * together. The cases spread small overrides over two base rooms, and so pin the order of
 * precedence: a thread before typing, typing before the connection, the connection before the
 * topic.
 */
import { findHeaderLine, joinNames } from './headerLine';

const room = { type: 'c', topic: 'Launch', isConnecting: false, isConnected: true, usersTyping: [] };
/**
 * The topic is null here, so a text in the result can only come from the status.
 */
const direct = { ...room, type: 'd', topic: null, presence: { status: 'away', statusText: 'Lunch' } };
/**
 * Both flags point to a missing connection; 'connecting' is expected because it is asked before
 * 'offline'.
 */
const connecting = { isConnecting: true, isConnected: false };
const offline = { isConnected: false };
const usersTyping = ['li'];

it.each([
  { name: 'the topic', facts: room, line: { kind: 'text', text: 'Launch' } },
  { name: 'nothing without one', facts: { ...room, topic: '' }, line: undefined },
  { name: 'the connection first', facts: { ...room, ...connecting }, line: { kind: 'connecting' } },
  { name: 'that there is none', facts: { ...room, ...offline }, line: { kind: 'offline' } },
  {
    name: 'who types before all else',
    facts: { ...room, ...connecting, usersTyping },
    line: { kind: 'typing', users: usersTyping },
  },
  { name: 'nobody typing in a thread', facts: { ...room, usersTyping, tmid: 't' }, line: { kind: 'parent' } },
  { name: "the other one's status", facts: direct, line: { kind: 'text', text: 'Lunch' } },
  {
    name: 'no connection between two',
    facts: { ...direct, ...connecting, presence: undefined },
    line: undefined,
  },
])('the header tells $name', ({ facts, line }) => {
  expect(findHeaderLine(facts)).toEqual(line);
});

it.each([
  [['A'], 'A'],
  [['A', 'B'], 'A and B'],
  [['A', 'B', 'C'], 'A, B, C'],
])('%j read as "%s"', (names, text) => {
  expect(joinNames(names, 'and')).toBe(text);
});
