import { scenes } from './scenes';
import { readScript, type Entry } from './script';

const roles: Record<string, string[]> = {
  A: ['agent', 'weichen'],
  B: ['yezi', 'weichen'],
  W: ['pengfei'],
  V: ['dingkai'],
  Q: ['muhan'],
  S: ['duanlei'],
  F: ['qiuyue'],
  M: ['hejing'],
};

const words: Record<string, string[]> = {
  lamp: ['晨曦台灯', '松木落地灯', '云朵夜灯', '阅读夹灯', '月影壁灯', '小满床头灯', '竹编吊灯'],
  city: ['成都', '武汉', '西安', '广州', '长沙', '青岛', '昆明', '南京', '厦门', '哈尔滨', '合肥', '贵阳'],
  courier: ['快递', '早班快递', '晚班快递'],
  few: ['3', '4', '5', '6', '7', '8', '9', '12'],
  price: ['39', '58', '79', '129', '169', '219', '259'],
};

const MINUTE = 60_000;
const OPENS = 9;
const CLOSES = 19;

const script = scenes
  .trim()
  .split('\n\n')
  .map((scene) => scene.split('\n'));

/**
 * A long work chat with this many messages, ending the given minutes ago, its last scene unread. Scenes take turns, so that none comes
 * back soon, and each time with other people, orders and places. The same start gives the same words.
 */
export function dailyWork(count: number, start = 0, minutesAgo = 4): Entry[] {
  const dice = rolling(start + 1);
  const told: string[][] = [];
  for (let turn = 0, lines = 0; lines < count; turn++) {
    // A step that shares no factor with the number of scenes visits each of them once a round.
    const scene = script[(start + turn * 17) % script.length] ?? [];
    const lineup = tell(scene.slice(0, count - lines), dice);
    lines += lineup.length;
    told.push(lineup);
  }

  const entries: Entry[][] = [];
  let end = Date.now() - minutesAgo * MINUTE;
  for (const lines of told.reverse()) {
    const scene = readScript(`== 0m\n${lines.join('\n')}`, end);
    entries.push(scene);
    end = workingHours(end - (20 + dice(70)) * MINUTE);
  }
  const [latest = [], ...earlier] = entries;
  return [...earlier.reverse().flat(), { kind: 'unread' }, ...latest];
}

/** Fills in a scene; a word stays the same throughout it. */
function tell(scene: string[], dice: (sides: number) => number): string[] {
  const pick = (from: string[]) => from[dice(from.length)] ?? '';
  const chosen = new Map<string, string>([
    ['order', `订单 ${100000 + dice(900000)}`],
    ['count', String(40 + dice(160))],
  ]);
  const choose = (key: string, from: string[]) => {
    const value = chosen.get(key) ?? pick(from);
    chosen.set(key, value);
    return value;
  };
  return scene.map((line) => {
    const [role = '', text = ''] = [line.slice(0, 1), line.slice(3)];
    const filled = text.replace(/\{([^}]+)\}/g, (_all, key: string) =>
      choose(key, words[key] ?? key.split('|')),
    );
    return `${choose(role, roles[role] ?? [])}: ${filled}`;
  });
}

/** Moves a moment at night back to the evening before. */
function workingHours(time: number): number {
  const date = new Date(time);
  if (date.getHours() >= OPENS && date.getHours() < CLOSES) return time;
  if (date.getHours() < OPENS) date.setDate(date.getDate() - 1);
  date.setHours(CLOSES - 1, 20 + (date.getMinutes() % 40));
  return date.getTime();
}

/** Dice that fall the same way after every start. */
function rolling(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff;
    return (state >>> 8) % sides;
  };
}
