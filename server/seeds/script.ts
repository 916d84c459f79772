/**
 * Conversations are written as plain text, one message a line:
 *
 *   == 3d 09:20              the lines below begin three days ago at 9:20
 *   == 25m                   the lines below end 25 minutes ago (also 2h)
 *   demo: 早上好              a message
 *   > second: 早              a reply in the thread of the message above
 *   >> second: 早             such a reply that is shown in the room too
 *   ^ second: 同意            a message that quotes the one above
 *   demo: {hills} 山顶        a picture or a recording with its description
 *   * uj second              a system message: type, author, text
 *   + thumbsup second demo   a reaction to the message above
 *   + pin                    the message above is pinned
 *   + edited                 the message above was changed later
 *   -- unread                the signed-in accounts have read up to here
 *
 * "\n" stands for a line break inside a message.
 */
export type Entry =
  | {
      kind: 'message';
      ts: Date;
      who: string;
      text: string;
      file?: string;
      inThread: boolean;
      isShown: boolean;
      quotes: boolean;
    }
  | { kind: 'system'; ts: Date; who: string; type: string; text: string }
  | { kind: 'reaction'; emoji: string; who: string[] }
  | { kind: 'pin' }
  | { kind: 'edited' }
  | { kind: 'unread' };

interface Section {
  anchor: string;
  entries: Entry[];
  length: number;
}

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/** The longest that a conversation of today has been silent. */
const TODAY = 9 * 60 * MINUTE;
const UNITS: Record<string, number> = { m: MINUTE, h: 60 * MINUTE };

const MESSAGE = /^(>>? |\^ )?([\w.-]+): (?:\{(\w+)\} ?)?(.*)$/;
const SYSTEM = /^\* (\S+) (\S+) ?(.*)$/;

/** Reads a conversation and sets it in time: always in order, and never later than now. */
export function readScript(script: string, now = Date.now()): Entry[] {
  const sections: Section[] = [];
  for (const line of script.split('\n').map((text) => text.trim())) {
    if (!line) continue;
    if (line.startsWith('== ')) {
      sections.push({ anchor: line.slice(3), entries: [], length: 0 });
      continue;
    }
    const section = sections.at(-1);
    if (!section) throw new Error(`A conversation begins with its time, not with "${line}"`);
    section.entries.push(readLine(line, section));
  }

  let limit = now;
  for (const section of sections.reverse()) {
    let start = startOf(section, now);
    while (start + section.length > limit) start -= DAY;
    for (const entry of section.entries) {
      if ('ts' in entry) entry.ts = new Date(entry.ts.getTime() + start);
    }
    limit = start;
  }
  return sections.reverse().flatMap(({ entries }) => entries);
}

/** Times inside a section count from its start. */
function readLine(line: string, section: Section): Entry {
  if (line === '-- unread') return { kind: 'unread' };
  if (line === '+ pin') return { kind: 'pin' };
  if (line === '+ edited') return { kind: 'edited' };
  if (line.startsWith('+ ')) {
    const [emoji = '', ...who] = line.slice(2).split(' ');
    return { kind: 'reaction', emoji: `:${emoji}:`, who };
  }
  const [, type, author, note = ''] = SYSTEM.exec(line) ?? [];
  const [, mark = '', who, file, words = ''] = MESSAGE.exec(line) ?? [];
  if (section.entries.length > 0) section.length += typingTime(line);
  const ts = new Date(section.length);
  if (type && author) return { kind: 'system', ts, who: author, type, text: note };
  if (!who) throw new Error(`Unreadable line in a conversation: "${line}"`);
  return {
    kind: 'message',
    ts,
    who,
    text: words.replaceAll('\\n', '\n'),
    file,
    inThread: mark.startsWith('>'),
    isShown: mark === '>> ',
    quotes: mark === '^ ',
  };
}

/** Longer messages take longer; the rest is a pause that differs from line to line. */
function typingTime(line: string): number {
  const pause = [...line].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % 50;
  return (8 + pause + Math.min(line.length, 60) / 2) * 1000;
}

function startOf({ anchor, length }: Section, now: number): number {
  const ago = /^(\d+)([mh])$/.exec(anchor);
  if (ago) return now - Number(ago[1]) * (UNITS[ago[2] ?? ''] ?? 0) - length;
  const [days, time = ''] = anchor.split('d ');
  const [hours, minutes] = time.split(':').map(Number);
  // Soon after midnight too, "one day ago" comes before "some hours ago": rooms keep their order at any time.
  const start = new Date(now - TODAY);
  start.setDate(start.getDate() - Number(days));
  start.setHours(hours ?? 0, minutes ?? 0, 0, 0);
  return start.getTime();
}
