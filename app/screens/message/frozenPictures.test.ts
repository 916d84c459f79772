/*
 * Checks that a picture whose drawing never came to an end is remembered by pages that start
 * later. Each startPage loads the module afresh, so the notes it reads once while loading are
 * those in the shared map at that moment. The map plays the store that outlasts a page, fake
 * timers drive the animation frames, and the caught listeners send pages out of sight.
 */
import { act, renderHook } from '@testing-library/react-native';
import * as React from 'react';
import * as ReactNative from 'react-native';

const mockNotes = new Map<string, string>();
jest.mock('@/platform/instantStore', () => ({
  instantStore: {
    set: (key: string, value: string) => mockNotes.set(key, value),
    remove: (key: string) => mockNotes.delete(key),
    find: (prefix: string) =>
      [...mockNotes].filter(([key]) => key.startsWith(prefix)).map(([key, value]) => ({ key, value })),
  },
}));

/** Begins a page, which knows only what others have left by now. */
function startPage() {
  let pictures: typeof import('./frozenPictures');
  jest.isolateModules(() => {
    // The fresh module has to share React with the renderer, or its hooks would find none at work,
    // and React Native with the tests, or it would miss the spy on AppState.
    jest.doMock('react', () => React);
    jest.doMock('react-native', () => ReactNative);
    pictures = require('./frozenPictures');
  });
  return {
    draw: (address: string) => renderHook(() => pictures.useNoteOfDrawing(address)),
    hasFrozen: (address: string) => renderHook(() => pictures.useHasFrozen(address)).result.current,
  };
}

const DRAWING = 'https://b.example/a.svg';
let changeState: (() => void)[];

beforeEach(() => {
  jest.useFakeTimers();
  mockNotes.clear();
  changeState = [];
  jest.spyOn(ReactNative.AppState, 'addEventListener').mockImplementation((_, listener) => {
    changeState.push(() => listener('background'));
    return { remove() {} };
  });
});
afterEach(() => jest.useRealTimers());

it('knows at the next start which picture a page has ended with, though another page has drawn it', () => {
  startPage().draw(DRAWING);
  const other = startPage().draw(DRAWING);
  // Ends only the note of the second page, two frames later. The first page's note has a key of
  // its own and stays.
  other.result.current();
  act(() => jest.advanceTimersByTime(100));
  other.unmount();
  for (const page of [startPage(), startPage()]) {
    expect(page.hasFrozen(DRAWING)).toBe(true);
    expect(page.hasFrozen('https://b.example/b.svg')).toBe(false);
  }
  expect([...mockNotes].join()).not.toContain('b.example');
});

it.each<[string, (drawn: ReturnType<ReturnType<typeof startPage>['draw']>) => void]>([
  ['it has been drawn', ({ result }) => (result.current(), jest.advanceTimersByTime(100))],
  ['it has gone from the screen', ({ unmount }) => unmount()],
  ['its page is out of sight', () => changeState.forEach((change) => change())],
])('blames no picture once %s', (_, end) => {
  const drawn = startPage().draw(DRAWING);
  // Has to begin while the note still stands, for the notes are read once. Afterwards the same
  // page must find in the store that it is gone.
  const next = startPage();
  expect(next.hasFrozen(DRAWING)).toBe(true);
  end(drawn);
  // Also where the other page was still about to draw it as this one began.
  expect(next.hasFrozen(DRAWING)).toBe(false);
  expect(startPage().hasFrozen(DRAWING)).toBe(false);
});

it('keeps the note until what was loaded has been drawn too', () => {
  const { result } = startPage().draw(DRAWING);
  result.current();
  // Runs the first of two frames, which merely asks for the second.
  jest.advanceTimersToNextTimer();
  expect(startPage().hasFrozen(DRAWING)).toBe(true);
});
