import type { UserStatus } from '@/store/types';

type Presence = { status?: UserStatus | string; statusText?: string };

type HeaderFacts = {
  /** The room's. */
  type?: string;
  topic?: string | null;
  tmid?: string;
  /** The other one's, in a conversation between two, or a visitor's. */
  presence?: Presence;
  isConnecting: boolean;
  isConnected: boolean;
  usersTyping: string[];
};

/** What stands under a room's title. */
export type HeaderLine =
  | { kind: 'typing'; users: string[] }
  /** Of the room that a thread belongs to. */
  | { kind: 'parent' }
  | { kind: 'connecting' }
  | { kind: 'offline' }
  | { kind: 'text'; text: string };

export function findHeaderLine(facts: HeaderFacts): HeaderLine | undefined {
  const { type, topic, tmid, presence, isConnecting, isConnected, usersTyping } = facts;
  if (tmid) return { kind: 'parent' };
  if (usersTyping.length > 0) return { kind: 'typing', users: usersTyping };
  const isDirect = type === 'd';
  // In a conversation between two the mark beside the name tells as much.
  if (!isDirect && isConnecting) return { kind: 'connecting' };
  if (!isDirect && !isConnected) return { kind: 'offline' };
  const text = isDirect ? presence?.statusText : topic;
  return text ? { kind: 'text', text } : undefined;
}

/** Two names are joined by a word, others by commas. */
export const joinNames = (names: string[], and: string) => names.join(names.length === 2 ? ` ${and} ` : ', ');
