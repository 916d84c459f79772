/*
 * Offers a fixed set of emojis, drawn on request as SVG pictures. The list gives clients names and
 * aliases, and the open picture call draws the one whose file name matches.
 */
import { notFound } from '../calls/errors';
import { updatedSince } from '../calls/params';
import { Reply } from '../calls/reply';
import { stableId } from '../workspace/ids';
import type { Services } from './services';

/** Stamps with the short answers of working life. */
const stamps = [
  { name: 'shoudao', aliases: ['roger'], text: '收到', colour: '#08a14e' },
  { name: 'xinku', aliases: ['thankyou'], text: '辛苦', colour: '#d9730d' },
  { name: 'tongguo', aliases: ['approved'], text: '通过', colour: '#2f6fd0' },
  { name: 'jiaji', aliases: ['urgent'], text: '加急', colour: '#d64545' },
];

export function addCustomEmojis({ calls }: Services) {
  calls.rest('GET emoji-custom.list', ({ workspace, query }) => {
    const since = updatedSince(query);
    // The stamps are constants, so the start of the workspace serves as the time of their last
    // change.
    const { startedAt: _updatedAt } = workspace;
    const emojis = stamps.map(({ name, aliases }) => ({
      _id: stableId('emoji', name),
      name,
      aliases,
      extension: 'svg',
      _updatedAt,
    }));
    // A client that asked at or after the start gets an empty update; one without a time gets the
    // full set.
    return { emojis: { update: since && _updatedAt <= since ? [] : emojis, remove: [] } };
  });

  calls.openRest('GET /emoji-custom/:file', ({ path }) => {
    // Only the main name leads to a picture: "shoudao.svg" is found, "roger.svg" is not.
    const stamp = stamps.find(({ name }) => path.file === `${name}.svg`);
    if (!stamp) throw notFound();
    return new Reply(
      200,
      {
        'Content-Type': 'image/svg+xml; charset=utf-8',
        'Content-Security-Policy': "default-src 'none'",
        'Cache-Control': 'public, max-age=86400',
      },
      draw(stamp),
    );
  });
}

/**
 * Text and colour go into the markup as they are, so entries must not contain characters such as
 * "<" or "&".
 */
const draw = ({ text, colour }: (typeof stamps)[number]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128" viewBox="0 0 128 128">
<rect x="6" y="26" width="116" height="76" rx="18" fill="${colour}"/>
<text x="64" y="64" dy="0.36em" text-anchor="middle" fill="#fff" font-size="46" font-weight="700"
 font-family="PingFang SC, Noto Sans CJK SC, Noto Sans SC, Microsoft YaHei, sans-serif">${text}</text>
</svg>`;
