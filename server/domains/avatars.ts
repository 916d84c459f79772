/*
 * Answers requests for pictures of users and rooms. An uploaded picture is sent as it is; without
 * one, an SVG square is drawn with a letter of the name. The colour is worked out from a hash of a
 * key, so nothing has to be stored to keep it the same.
 */
import { createHash } from 'node:crypto';
import type { RestCall } from '../calls/registry';
import { uploadHeaders, Reply } from '../calls/reply';
import type { Services } from './services';

/** Calm tones, each dark enough for white letters. */
const COLOURS = [
  '#4f7cac', '#3d8b7d', '#7a6fb0', '#b5654a', '#5b8c5a', '#a3597b', '#4a90a4', '#9a7b3f', '#6b7fc4', '#c0626b',
  '#5a8f8f', '#8c6a9e',
]; // prettier-ignore

const LARGEST = 1024;

export function addAvatars({ calls }: Services) {
  calls.openRest('GET /avatar/:name', ({ workspace, path, query }) => {
    const name = (path.name ?? '').replace(/^@/, '');
    const user = workspace.users.named(name);
    if (user?.avatar) return new Reply(200, uploadHeaders(user.avatar.type), user.avatar.content);
    // A user goes before a room of the same name.
    const room = user ? undefined : workspace.rooms.named(name);
    // The id is preferred as the key, so a new name changes the letter but not the colour.
    return avatar(user?._id ?? room?._id ?? name, user?.name ?? room?.fname ?? name, query, room && 'first');
  });

  calls.openRest('GET /avatar/room/:rid', ({ workspace, path, query }) => {
    const picture = workspace.roomPictures.get(path.rid ?? '');
    if (picture) return new Reply(200, uploadHeaders(picture.type), picture.content);
    const room = workspace.rooms.get(path.rid ?? '');
    // A direct room has no name of its own and takes the first of its usernames. An unknown room
    // gets a question mark.
    return avatar(path.rid ?? '', room?.fname ?? room?.usernames?.join(' ') ?? '', query, 'first');
  });

  calls.openRest('GET /assets/favicon_512.svg', () => picture(square('#08c15c', 'H', 512)));
}

/** People go by the last character of a Chinese name, the given name; all else by its first letter. */
function avatar(key: string, name: string, query: RestCall['query'], take: 'first' | 'last' = 'last'): Reply {
  // Splits by code points, so a character made of two UTF-16 units stays whole.
  const letters = Array.from(name.trim());
  const last = letters.at(-1) ?? '';
  // "顾安" gives "安" for a person and "顾" for a room; "demo" gives "D".
  const letter = take === 'last' && /\p{Script=Han}/u.test(last) ? last : (letters[0] ?? '?').toUpperCase();
  const hash = createHash('sha256').update(key).digest();
  // A missing, zero or unreadable size becomes 100; 5 is raised to 16 and 5000 lowered to 1024.
  const size = Math.min(Math.max(Math.round(Number(query.get('size')) || 100), 16), LARGEST);
  // The first byte picks the tone: 200 modulo 12 is 8, the ninth in the list.
  return picture(square(COLOURS[(hash[0] ?? 0) % COLOURS.length] ?? '', letter, size));
}

function square(colour: string, letter: string, size: number): string {
  const text = letter.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 100 100">
<rect width="100" height="100" fill="${colour}"/>
<text x="50" y="50" dy="0.36em" text-anchor="middle" fill="#fff" font-size="46" font-weight="500"
 font-family="PingFang SC, Noto Sans CJK SC, Noto Sans SC, Microsoft YaHei, Helvetica, Arial, sans-serif">${text}</text>
</svg>`;
}

function picture(svg: string): Reply {
  // The picture may load nothing from elsewhere. Caches keep it for an hour, so a changed name can
  // take that long to show.
  return new Reply(
    200,
    {
      'Content-Type': 'image/svg+xml; charset=utf-8',
      'Content-Security-Policy': "default-src 'none'",
      'Cache-Control': 'public, max-age=3600',
    },
    svg,
  );
}
