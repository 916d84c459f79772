/*
 * Tests the way of an update from the web site's reply to the install button, with fetch and the
 * package download replaced by mocks. The version table calls the comparison directly; the other
 * tests mount the prompt with its hook through open and then press what a user would. Each
 * download result has to be queued before the press that starts the download.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { downloadAppPackage } from '@/platform/appPackage';
import { device } from '@/platform/device';

import { getVersionCount } from './checkVersion';
import { UpdatePrompt } from './UpdatePrompt';
import { useUpdateCheck } from './useUpdateCheck';

jest.mock('@/platform/appPackage', () => ({ downloadAppPackage: jest.fn() }));
const download = jest.mocked(downloadAppPackage);

test.each([
  ['1.2.1', '1.2.0', true],
  ['1.2', '1.2.0', false],
  ['1.2.3.4', '1.2.0', false],
  ['1.10.0', '1.9.9', true],
  ['2', '1.2.0', false],
  ['2.x', '1.2.0', false],
  ['2.0/../..', '1.2.0', false],
])('version %s is newer than %s: %s', (offered, own, isNewer) => {
  expect(getVersionCount(offered) > getVersionCount(own)).toBe(isNewer);
});

const OFFER = { versionCode: '1.3.0', downloadUrl: 'https://halvora.example/app.apk', versionInfo: '更快' };

function Host() {
  return <UpdatePrompt ref={useUpdateCheck()} />;
}

async function open(reply: object) {
  jest.replaceProperty(device, 'isIOS', false);
  jest.replaceProperty(device, 'getVersion', '1.2.0');
  jest.spyOn(global, 'fetch').mockResolvedValue({ json: async () => reply } as Response);
  render(<Host />);
  // Lets the promises that the mount has started run on inside act, so their state updates are
  // applied.
  await act(async () => {});
}

// A numeric version ends the check quietly; the http address and the missing one make it throw,
// which the hook logs.
test.each([
  { versionCode: 13 },
  { downloadUrl: 'http://halvora.example/app.apk' },
  { downloadUrl: undefined },
])('nothing is offered with %j', async (fault) => {
  await open({ ...OFFER, ...fault });
  // The dialog is imported before the offer is shown, so an unwanted offer could come late;
  // looking at once would prove little.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(screen.queryByText('立即更新')).toBeNull();
});

test('a broken download is told and can be tried again; a forced one leaves no way round', async () => {
  await open({ ...OFFER, forceUpdate: 1 });
  await waitFor(() => screen.getByText('立即更新'));
  expect(screen.queryByText('稍后再说')).toBeNull();

  // Holds the reject function of the pending download, so the test can look at the progress before
  // it breaks the download off.
  let breakOff = (_: unknown) => {};
  download.mockReturnValueOnce(new Promise((_, reject) => (breakOff = reject)));
  fireEvent.press(screen.getByText('立即更新'));
  expect(download.mock.lastCall).toMatchObject([OFFER.downloadUrl, { name: 'hlv1.3.0.apk' }]);
  act(() => download.mock.lastCall![1].onProgress(5_000_000, 10_485_760));
  expect(screen.getByText('正在下载47%')).toBeTruthy();
  expect(screen.getByText('4.7M / 10M')).toBeTruthy();
  await act(async () => breakOff({ status: 404, data: {} }));
  expect(screen.queryByText('稍后再说')).toBeNull();

  const install = jest.fn(async () => {});
  download.mockResolvedValueOnce({ install });
  await act(async () => fireEvent.press(screen.getByText('重试')));
  fireEvent.press(screen.getByText('立即安装'));
  expect(install).toHaveBeenCalled();
});

test('an optional update that does not arrive can be left for later', async () => {
  await open(OFFER);
  await waitFor(() => screen.getByText('稍后再说'));
  // The button for later is pressed in the dialog here, not in the notice, and the retry button
  // must vanish with it.
  download.mockRejectedValueOnce({ status: 404, data: {} });
  await act(async () => fireEvent.press(screen.getByText('立即更新')));
  fireEvent.press(screen.getByText('稍后再说'));
  expect(screen.queryByText('重试')).toBeNull();
});
