/*
 * Checks how voice and video attachments fetch their files, through the real Attachments component
 * with the media cache, file paths and thumbnails replaced. Each test draws one attachment, lets
 * pending promises settle, then presses what is on screen and looks at the calls to the cache or
 * the player. The last table is separate and checks how file sizes are written.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import type { Attachment } from '@/database';
import { setLanguage } from '@/i18n';
import { mediaCache } from '@/platform/mediaCache';
import { Refusal } from '@/platform/refusal';

import { MessageContext } from '../MessageContext';
import { Attachments } from './Attachments';
import { shortSize } from './video/fileSize';
import { voicePlayer } from './voice/voicePlayer';

jest.mock('expo-image', () => ({ Image: 'Image' }));
jest.mock('./video/VideoThumbnail', () => ({
  VideoThumbnail: 'VideoThumbnail',
  hasThumbnail: () => false,
}));
jest.mock('@/platform/files', () => ({ files: { uri: (path: string) => `file:///${path}` } }));
// Jest hoists these mocks above the imports, so the components receive the fake cache; the handles
// below refer to the same functions.
jest.mock('@/platform/mediaCache', () => ({ mediaCache: { download: jest.fn(), find: jest.fn() } }));

const { download, find } = jest.mocked(mediaCache);
const refusal = new Refusal({ status: 404, data: {} });

/**
 * The empty act at the end lets promises started by effects settle, so a test sees the state after
 * the first search or download.
 */
async function draw(attachment: Attachment) {
  render(
    <MessageContext value={{ user: { id: 'me', token: 'secret' }, baseUrl: 'https://a.example' }}>
      <Attachments attachments={[attachment]} />
    </MessageContext>,
  );
  await act(async () => {});
}

beforeAll(() => setLanguage('zh-CN'));
// mockReset also drops answers queued with the Once variants, so none leaks into the next test. By
// default nothing is found in the cache and each download succeeds.
beforeEach(() => {
  download.mockReset().mockResolvedValue('media/1');
  find.mockReset().mockResolvedValue(undefined);
});

it('tries a voice message again and plays what came', async () => {
  const play = jest.spyOn(voicePlayer, 'play').mockReturnValue();
  download.mockRejectedValueOnce(refusal);
  await draw({ audio_url: '/file-upload/1/voice.wav', title: 'voice.wav', description: '7' });
  fireEvent.press(screen.getByTestId('voice-message-retry'));
  await act(async () => {});
  expect(screen.queryByTestId('voice-message-retry')).toBeNull();
  fireEvent.press(screen.getByTestId('voice-message'));
  expect(play).toHaveBeenCalledWith('/file-upload/1/voice.wav', 'file:///media/1', expect.any(Function));
});

it('loads a sound from elsewhere only as it is played: it may be of any size', async () => {
  const play = jest.spyOn(voicePlayer, 'play').mockReturnValue();
  const address = 'https://b.example/endless.mp3';
  await draw({ audio_url: address });
  expect(download).not.toHaveBeenCalled();
  fireEvent.press(screen.getByTestId('voice-message'));
  // The address appears twice: as the identity of the clip and as the source to play, since there
  // is no local path.
  expect(play).toHaveBeenCalledWith(address, address, expect.any(Function));
  expect(download).not.toHaveBeenCalled();
});

it('keeps a file by its address and not by the login that fetched it', async () => {
  await draw({ audio_url: '/file-upload/1/voice.wav' });
  const address = 'https://a.example/file-upload/1/voice.wav';
  // The login belongs to the address fetched from, while the first argument, the cache key, stays
  // free of it.
  const from = `${address}?zn_uid=me&zn_token=secret`;
  expect(download).toHaveBeenCalledWith(address, expect.anything(), expect.objectContaining({ from }));
});

it('downloads a video only when asked to, and again after a refusal', async () => {
  await draw({ video_url: '/file-upload/2/a.mp4', video_size: 10 });
  expect(download).not.toHaveBeenCalled();
  // Queued after the check that drawing alone downloads nothing, so it hits the first press; the
  // second press gets the default answer.
  download.mockRejectedValueOnce(refusal);
  fireEvent.press(screen.getByTestId('video-message-absent'));
  await act(async () => {});
  fireEvent.press(screen.getByTestId('video-message-failed'));
  await act(async () => {});
  expect(screen.getByTestId('video-message-ready')).toBeTruthy();
});

// Sizes count in 1024s and are cut, not rounded: 1,047,552 is 1023 × 1024, and 1,234,567 /
// 1,048,576 is about 1.177, yet written as 1.17.
it.each([
  [300, '0K'],
  [1_047_552, '1023K'],
  [1_048_576, '1M'],
  [1_234_567, '1.17M'],
  [2_621_440, '2.5M'],
])('writes %s bytes as %s', (bytes, text) => {
  expect(shortSize(bytes)).toBe(text);
});
