import { copyText } from '@/screens/shared/copyText';

import { copyMessage } from './acts';

jest.mock('@/screens/shared/copyText', () => ({ copyText: jest.fn() }));

const picture = { title: 'lamp.png', image_url: '/a' };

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
