/*
 * Checks which text copyMessage puts on the clipboard and when the pin and star acts call the
 * server. The acts get bare objects cast to the types they want, holding just the fields that are
 * read.
 */
import { copyText } from '@/screens/shared/copyText';

import { copyMessage, togglePin, toggleStar } from './acts';

jest.mock('@/screens/shared/copyText', () => ({ copyText: jest.fn() }));

const picture = { title: 'lamp.png', image_url: '/a' };

// A caption wins over the message text. A picture without one leaves the empty text, and a
// recording's description does not count, so in both cases nothing is copied.
it.each([
  [{ msg: '你好' }, '你好'],
  [{ msg: '你好', attachments: [{ ...picture, description: '新样品' }] }, '新样品'],
  [{ msg: '', attachments: [picture] }, undefined],
  [{ msg: '', attachments: [{ audio_url: '/a', description: '7' }] }, undefined],
])('of %j it copies %s', async (message, copied) => {
  jest.mocked(copyText).mockClear();
  await copyMessage({} as never, { message } as never, {} as never);
  expect(jest.mocked(copyText).mock.calls).toEqual(copied ? [[copied]] : []);
});

// Each row gives the act, the client method, the marks behind the label, the message as it is now
// and the expected calls. Where marks and message differ, no call is made.
it.each([
  ['pins', togglePin, 'togglePinMessage', { isPinned: false }, { pinned: false }, [['m', false]]],
  [
    'leaves what a colleague has pinned',
    togglePin,
    'togglePinMessage',
    { isPinned: false },
    { pinned: true },
    [],
  ],
  ['stars', toggleStar, 'toggleStarMessage', { isStarred: false }, {}, [['m', false]]],
  ['leaves what is not starred any more', toggleStar, 'toggleStarMessage', { isStarred: true }, {}, []],
])('%s, as its label said', async (_name, act, call, marks, message, expected) => {
  const ask = jest.fn();
  const situation = { message: { id: 'm', ...message }, marks } as never;
  await act({ client: { [call]: ask } } as never, situation, {} as never);
  expect(ask.mock.calls).toEqual(expected);
});
