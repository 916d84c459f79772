/*
 * Checks which picked or recovered files reach onChoose and which end in an alert. The pickers and
 * the alert are mocked, while the upload check and the store are real, so the limits under test
 * are those of useUploadCheck. Each case starts a source, by pressing its label or by mounting
 * useTakenPhoto, and then compares the single outcome that seeOutcome returns.
 */
import { fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { Provider } from 'react-redux';

import i18n from '@/i18n';
import { showAlert } from '@/platform/alert';
import { pickers } from '@/platform/pickers';
import { store } from '@/store';
import { addSettings } from '@/store/actions/settings';

import { AttachmentMenu } from './AttachmentMenu';
import { useTakenPhoto } from './useTakenPhoto';

jest.mock('@/platform/alert', () => ({ showAlert: jest.fn(), setAlertOwner() {} }));
// remove has to return a promise, because the upload check calls catch on its result for each
// refused file.
jest.mock('@/platform/files', () => ({ files: { remove: async () => {} } }));
jest.mock('@/platform/pickers', () => ({
  pickers: {
    takePhoto: jest.fn(),
    takeVideo: jest.fn(),
    findTaken: jest.fn(),
    chooseFromLibrary: jest.fn(),
    chooseFiles: jest.fn(),
  },
}));
/**
 * AttachmentMenu takes hold of these functions when it is loaded. Give them new results, as
 * beforeEach does; a function put in their place would not reach the menu.
 */
const picked = jest.mocked(pickers);

/**
 * The default size is five times the 3,000,000 that useUploadCheck allows, so a file passes only
 * where that limit is lifted or no check is made.
 */
const make = (type: string, size = 15_000_000) => ({ path: 'kept/1', name: 'taken', type, size });
const [photo, video] = [make('image/jpeg'), make('video/mp4')];
const ROOM = 'room';
const SEVERAL = '';
const TOO_LARGE = '只能上传3M以内的文件';

const onChoose = jest.fn();
const openMenu = (place: string) =>
  render(
    <Provider store={store}>
      <AttachmentMenu place={place} onClose={() => {}} onChoose={onChoose} />
    </Provider>,
  );

/** What went on, or why it did not. */
const seeOutcome = async () => {
  // The sum has to be exactly 1: a file that is both passed on and complained about makes 2, and
  // the wait fails.
  await waitFor(() => expect(onChoose.mock.calls.length + jest.mocked(showAlert).mock.calls.length).toBe(1));
  return onChoose.mock.lastCall?.[0] ?? jest.mocked(showAlert).mock.lastCall?.[0].message;
};

beforeEach(() => {
  jest.clearAllMocks();
  picked.takePhoto.mockResolvedValue(photo);
  picked.takeVideo.mockResolvedValue(video);
  picked.chooseFromLibrary.mockResolvedValue([photo, video]);
  picked.chooseFiles.mockResolvedValue([video]);
});

// The same video passes when recorded for a room, but is refused when recorded for SEVERAL or
// picked as a file. The library's files pass because the menu doesn't check them.
test.each([
  ['拍照', ROOM, TOO_LARGE],
  ['录像', ROOM, [video]],
  ['录像', SEVERAL, TOO_LARGE],
  ['图片库', ROOM, [photo, video]],
  ['文件', ROOM, TOO_LARGE],
])('15 MB from %s for "%s"', async (source, place, outcome) => {
  openMenu(place);
  fireEvent.press(screen.getByText(source));
  expect(await seeOutcome()).toEqual(outcome);
});

test.each([
  ['photo', photo, TOO_LARGE],
  ['video', video, [video]],
])('a %s of 15 MB that was found again after a restart', async (_, file, outcome) => {
  picked.findTaken.mockResolvedValue(file);
  const wrapper = ({ children }: PropsWithChildren) => <Provider store={store}>{children}</Provider>;
  renderHook(() => useTakenPhoto(ROOM, onChoose), { wrapper });
  expect(await seeOutcome()).toEqual(outcome);
});

test('a video of a kind that the server refuses', async () => {
  store.dispatch(addSettings({ FileUpload_MediaTypeWhiteList: 'image/*' }));
  openMenu(ROOM);
  fireEvent.press(screen.getByText('录像'));
  expect(await seeOutcome()).toBe(i18n.t('error-invalid-file-type'));
});
