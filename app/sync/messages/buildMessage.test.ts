/*
 * Pins how a raw message becomes the stored shape, and that odd or absent parts never cost the
 * message itself. The last cases go through parseMessageUrls alone, to follow how a picture's
 * address is completed from its page.
 */
import { buildMessage, parseMessageUrls } from './buildMessage';

const page = { protocol: 'https:', host: 'shop.example.com' };

test('a message of the server gets the shape that is stored, once and for all', () => {
  const message = buildMessage({
    _id: 'm1',
    rid: 'r1',
    status: 1,
    attachments: [{ ts: '2021-03-04T05:06:07.000Z', attachments: [{}] }],
    reactions: { ':clap:': { usernames: ['demo'] } },
    translations: { en: 'Hello' },
    urls: [{ url: '/a' }, { url: '/b', meta: {}, ignoreParse: true }, { url: '/c', meta: { ogTitle: 'C' } }],
    starred: [{ _id: 'demo' }],
  });
  // The message is changed in place, so only a deep copy keeps the first result for comparison
  // with the second run.
  const first = structuredClone(message);
  // Only /c gets a preview: /a has no meta and /b is marked ignoreParse. Ids are counted after
  // that filter, hence 0 for the third link.
  expect(first).toMatchObject({
    status: 0,
    attachments: [
      {
        ts: new Date('2021-03-04T05:06:07.000Z'),
        fields: [],
        attachments: [{ fields: [], attachments: [] }],
      },
    ],
    reactions: [{ _id: 'm1:clap:', emoji: ':clap:', usernames: ['demo'] }],
    translations: [{ _id: 'm1en', language: 'en', value: 'Hello' }],
    autoTranslate: true,
    urls: [{ _id: 0, title: 'C', url: '/c' }],
    starred: true,
    unread: false,
  });
  // A second run must change nothing but _updatedAt, which is set to the current time on every
  // run.
  expect({ ...buildMessage(message), _updatedAt: first._updatedAt }).toEqual(first);
  // As it comes back from the database.
  const { urls, reactions, starred } = buildMessage(JSON.parse(JSON.stringify(message)));
  expect({ urls, reactions, starred }).toEqual({
    urls: first.urls,
    reactions: first.reactions,
    starred: true,
  });
});

// An empty list of stars is still truthy, so its length decides and gives false. Empty
// translations stay as they are and don't switch autoTranslate on.
test('what the server leaves out is empty', () => {
  const message = buildMessage({ _id: 'm1', rid: 'r1', translations: {}, starred: [] });
  expect(message).toMatchObject({
    attachments: [],
    reactions: [],
    urls: [],
    translations: {},
    starred: false,
  });
  expect(message.autoTranslate).toBeUndefined();
});

test.each([
  { attachments: [null, { fields: [null], ts: 'soon' }] },
  { reactions: { ':clap:': null } },
  { reactions: 'many', urls: [null, { url: '/a', meta: { ogTitle: ['A', 'B'], ogImage: {} } }] },
])('an odd part is left out and the message stays: %j', (odd) => {
  const { msg } = buildMessage({ _id: 'm1', rid: 'r1', msg: '你好', ...odd });
  expect(msg).toBe('你好');
});

test.each([
  ['//cdn.example.com/a?b&amp;c', page, 'https://cdn.example.com/a?b&c'],
  ['/a.png', page, 'https://shop.example.com/a.png'],
  ['/a.png', { protocol: 'https:' }, '/a.png'],
  ['//cdn.example.com/a', undefined, '//cdn.example.com/a'],
  ['http://x.example.com/a', page, 'http://x.example.com/a'],
])('the picture of a link at %s', (ogImage, parsedUrl, image) => {
  // The empty url doesn't matter here: having meta is enough for a link to be kept.
  expect(parseMessageUrls([{ url: '', meta: { ogImage }, parsedUrl }])[0]!.image).toBe(image);
});
