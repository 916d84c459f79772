/*
 * Checks that a downloaded document reaches the viewer only if the session is still there and
 * unlocked when the download ends. Each case changes that state in mid-download, and the path the
 * viewer receives tells the outcome.
 */
import { fileViewer } from '@/platform/fileViewer';
import { mediaCache } from '@/platform/mediaCache';
import { store } from '@/store';
import { setLocalAuthenticated } from '@/store/actions/login';
import { type ServerContext, setContext } from '@/sync/context';

import { openFile } from './openFile';

const show = jest.spyOn(fileViewer, 'show');
// Context and lock are shared by the whole module, so they are put back for the next case.
afterEach(() => {
  setContext(undefined);
  store.dispatch(setLocalAuthenticated(true));
});

test.each([
  ['shown under its name', () => {}, 'media/1.pdf'],
  ['of no use after a logout', () => setContext(undefined), undefined],
  ['not shown over the lock', () => store.dispatch(setLocalAuthenticated(false)), undefined],
])('a document that took its time is %s', async (_name, happen, shown) => {
  let path: string | undefined;
  // The viewer gets a promise and not a path; awaiting it here captures what it finally yields.
  show.mockImplementation(async (loading) => {
    path = await loading;
  });
  setContext({ client: { headersFor: () => ({}) } } as unknown as ServerContext);
  jest.spyOn(mediaCache, 'download').mockImplementation(async () => {
    // Runs after the download has begun and before it answers, which is the moment under test.
    happen();
    return 'media/1.pdf';
  });
  const place = { user: { id: 'me', token: 'secret' }, baseUrl: 'https://a.example' };
  await openFile({ ...place, link: '/file-upload/1.pdf', name: '%E6%8A%A5%E4%BB%B7.pdf', theme: 'light' });
  expect(path).toBe(shown);
  // The viewer is opened in all three cases, with the percent-encoded name already decoded.
  expect(show).toHaveBeenLastCalledWith(expect.anything(), expect.objectContaining({ name: '报价.pdf' }));
});
