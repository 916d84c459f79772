/*
 * Checks in which order pictures are loaded, when a failed one is tried again and when a sign of
 * waiting appears. The cache is mocked and the native picture is a bare element, so the tests play
 * its part by firing `load` and `error`. A picture that was loaded once comes back without
 * waiting, so each test uses names of its own.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { ActivityIndicator } from 'react-native';

import { networkFailure } from '@/platform/failure';
import { mediaCache } from '@/platform/mediaCache';

import { MessageContext } from '../MessageContext';
import { Attachments } from './Attachments';

jest.mock('expo-image', () => ({ Image: 'Image' }));
jest.mock('@/platform/files', () => ({ files: { uri: (path: string) => `file:///${path}` } }));
jest.mock('@/platform/mediaCache', () => ({ mediaCache: { download: jest.fn(), find: jest.fn() } }));

/**
 * The name is also the key, so a rerender keeps the pictures that stay and unmounts the others. It
 * ends the address too, where `names` reads it back.
 */
const draw = (...names: string[]) => (
  <MessageContext value={{ user: {}, baseUrl: 'https://a.example' }}>
    {names.map((name) => (
      <Attachments key={name} attachments={[{ image_url: `/${name}` }]} />
    ))}
  </MessageContext>
);

const pictures = () => screen.UNSAFE_queryAllByType(Image);
const names = () => pictures().map(({ props }) => props.source.uri.split('/').at(-1));
/**
 * The empty `act` lets the promises that follow the event settle, such as a refused download or
 * the next turn, before anything is expected.
 */
const tell = async (event: 'load' | 'error', name: string) => {
  fireEvent(pictures()[names().indexOf(name)]!, event);
  await act(async () => {});
};

it('loads two pictures at a time, the lowest first, and lets the next go after a failure or when one has left', async () => {
  jest.mocked(mediaCache.download).mockRejectedValue(new Error('gone'));
  const { rerender } = render(draw('1', '2', '3', '4', '5', '6'));
  await act(async () => {});
  expect(names()).toEqual(['5', '6']);
  await tell('load', '6');
  // 6 is done and stays in view, while its turn passes to 4. Next 5 fails, its download is refused
  // as well, and 3 follows.
  expect(names()).toEqual(['4', '5', '6']);
  await tell('error', '5');
  expect(names()).toEqual(['3', '4', '6']);
  // 4 leaves while it is still loading. Its turn must end with it, or 2 would never come.
  rerender(draw('1', '2', '3', '6'));
  await act(async () => {});
  expect(names()).toEqual(['2', '3', '6']);

  // What was there comes back at once.
  rerender(draw('1', '2', '3'));
  rerender(draw('1', '2', '3', '6'));
  // Nothing is awaited before this, so 6 has to be there without a new turn.
  expect(names()).toEqual(['2', '3', '6']);
});

it('asks again by itself for a picture that only failed to come', async () => {
  jest.useFakeTimers();
  // The kind of error matters: a plain `Error`, as in the other tests, would not stand for a cut
  // connection.
  jest.mocked(mediaCache.download).mockRejectedValue(networkFailure('The line was cut'));
  render(draw('7'));
  await act(async () => {});
  await tell('error', '7');
  expect(names()).toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(names()).toEqual(['7']);
  jest.useRealTimers();
});

it('shows that a picture is on its way where it takes long, until it is there or has failed', async () => {
  jest.useFakeTimers();
  jest.mocked(mediaCache.download).mockRejectedValue(new Error('gone'));
  render(draw('8', '9'));
  const countSigns = () => screen.UNSAFE_queryAllByType(ActivityIndicator).length;
  // One millisecond short of the delay: the sign is due at 500.
  await act(() => jest.advanceTimersByTimeAsync(499));
  expect(countSigns()).toBe(0);
  await act(() => jest.advanceTimersByTimeAsync(1));
  expect(countSigns()).toBe(2);
  await tell('load', '8');
  expect(countSigns()).toBe(1);
  await tell('error', '9');
  expect(countSigns()).toBe(0);
  jest.useRealTimers();
});
