import { fileViewer } from '@/platform/fileViewer';
import { mediaCache } from '@/platform/mediaCache';
import { store } from '@/store';
import { setLocalAuthenticated } from '@/store/actions/login';
import { type ServerContext, setContext } from '@/sync/context';

import { openFile } from './openFile';

jest.mock('@/platform/fileViewer', () => ({ fileViewer: { show: jest.fn() } }));

const show = jest.mocked(fileViewer.show);
afterEach(() => {
  setContext(undefined);
  store.dispatch(setLocalAuthenticated(true));
});

test.each([
  ['shown under its name', () => {}, [['media/1.pdf', '报价.pdf', undefined]]],
  ['of no use after a logout', () => setContext(undefined), []],
  ['not shown over the lock', () => store.dispatch(setLocalAuthenticated(false)), []],
])('a document that took its time is %s', async (_name, happen, shown) => {
  show.mockClear();
  setContext({ client: { headersFor: () => ({}) } } as unknown as ServerContext);
  jest.spyOn(mediaCache, 'download').mockImplementation(async () => {
    happen();
    return 'media/1.pdf';
  });
  const place = { user: { id: 'me', token: 'secret' }, baseUrl: 'https://a.example' };
  await openFile({ ...place, link: '/file-upload/1.pdf', name: '%E6%8A%A5%E4%BB%B7.pdf', theme: 'light' });
  expect(show.mock.calls).toEqual(shown);
});
