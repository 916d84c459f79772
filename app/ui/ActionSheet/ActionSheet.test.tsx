/*
 * Drives the sheet through its provider under fake timers: a button opens it, a press or the back
 * key closes it, and it is unmounted only after the slide's time has passed. Tests that expect it
 * to be gone must therefore let that time run first. The last table checks the resting places as
 * plain numbers, without drawing anything.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Button, StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { system } from '@/platform/system';

import { type ActionSheetRecord, ActionSheetProvider, useActionSheet } from '.';
import { getSnapPoints, ITEM_HEIGHT } from './snapPoints';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/**
 * The hook finds the provider's functions only in a component drawn below it.
 */
function Opener({ sheet }: { sheet: ActionSheetRecord }) {
  const { showActionSheet } = useActionSheet();
  return <Button title="Open" onPress={() => showActionSheet(sheet)} />;
}

const open = (sheet: ActionSheetRecord) => {
  render(
    <ActionSheetProvider>
      <Opener sheet={sheet} />
    </ActionSheetProvider>,
  );
  fireEvent.press(screen.getByText('Open'));
};
/**
 * 300 ms outlast the slide of 250 ms, at whose end the sheet has itself removed; act has the
 * resulting state drawn before the test goes on.
 */
const slideOut = () => act(() => jest.advanceTimersByTime(300));
const isOpen = () => screen.queryByTestId('action-sheet') !== null;

it('a row acts at once, and the sheet goes', () => {
  const onPress = jest.fn();
  open({ options: [{ title: 'Copy', icon: 'copy', onPress }] });
  fireEvent.press(screen.getByText('Copy'));
  expect(onPress).toHaveBeenCalledTimes(1);
  slideOut();
  expect(isOpen()).toBe(false);
  // Counted again after the slide, since the removal must not run the row's action a second time.
  expect(onPress).toHaveBeenCalledTimes(1);
});

it('a row says whether its box is ticked, and so what a press takes away', () => {
  const row = (title: string, isTicked: boolean) =>
    ({ title, icon: 'user', onPress: jest.fn(), box: { isTicked, testID: title } }) as const;
  open({ options: [row('Owner', true), row('Leader', false)] });
  expect(screen.getByRole('checkbox', { name: 'Owner' })).toBeChecked();
  expect(screen.getByRole('checkbox', { name: 'Leader' })).not.toBeChecked();
});

it('a row can lead to a further sheet', () => {
  function Row() {
    const { showActionSheet } = useActionSheet();
    const ask = () => showActionSheet({ options: [{ title: 'Sure', icon: 'check', onPress: jest.fn() }] });
    const sheet: ActionSheetRecord = { options: [{ title: 'More', icon: 'kebab', onPress: ask }] };
    return <Button title="Open" onPress={() => showActionSheet(sheet)} />;
  }
  render(
    <ActionSheetProvider>
      <Row />
    </ActionSheetProvider>,
  );
  fireEvent.press(screen.getByText('Open'));
  fireEvent.press(screen.getByText('More'));
  // The row hides its sheet and shows the next within one press. Only after the slide's time is it
  // certain that the former sheet's removal has not taken the new one with it.
  slideOut();
  expect(screen.getByText('Sure')).toBeTruthy();
});

it('goes with the screen that opened it, which opens no other later', () => {
  const sheet: ActionSheetRecord = { options: [{ title: 'Copy', icon: 'copy', onPress: jest.fn() }] };
  function Screen() {
    const { showActionSheet } = useActionSheet();
    const ask = () => {
      showActionSheet(sheet);
      // Comes due when the screen has long gone, and then the hook must refuse to open anything.
      setTimeout(() => showActionSheet(sheet), 1000);
    };
    return <Button title="Open" onPress={ask} />;
  }
  const app = (content?: ReactNode) => <ActionSheetProvider>{content}</ActionSheetProvider>;
  const { rerender } = render(app(<Screen />));
  fireEvent.press(screen.getByText('Open'));
  expect(isOpen()).toBe(true);
  // Drawing the provider without its child unmounts the screen, and the hook's cleanup withdraws
  // the sheet.
  rerender(app());
  slideOut();
  expect(isOpen()).toBe(false);
  act(() => jest.advanceTimersByTime(1000));
  expect(isOpen()).toBe(false);
});

it('cancel, backdrop and back key close it without acting; a closed one leaves the back key alone', () => {
  const onPress = jest.fn();
  const handlers: (() => boolean)[] = [];
  // Keeps the handlers in a list in place of the real back key. Removal drops the last one,
  // whichever it was, which is enough while a single sheet listens.
  jest.spyOn(system, 'onBackPress').mockImplementation((handler) => {
    handlers.push(() => handler('back'));
    return { remove: () => void handlers.pop() };
  });
  open({ options: [{ title: 'Copy', icon: 'copy', onPress }], hasCancel: true });

  const ways = [
    () => fireEvent.press(screen.getByText(i18n.t('Cancel'))),
    () => fireEvent.press(screen.getByTestId('action-sheet-backdrop', { includeHiddenElements: true })),
    () => act(() => void expect(handlers.at(-1)?.()).toBe(true)),
  ];
  for (const close of ways) {
    close();
    // The sheet is still sliding and its handler still registered, but it has to answer false, so
    // that the press is left to others.
    expect(handlers.at(-1)?.()).toBe(false);
    slideOut();
    expect(isOpen()).toBe(false);
    expect(handlers).toEqual([]);
    // Opened again for the next way to close it, which also shows that the last one left nothing
    // behind.
    fireEvent.press(screen.getByText('Open'));
    expect(isOpen()).toBe(true);
  }
  expect(onPress).not.toHaveBeenCalled();
});

it('is as high as its rows turn out, of which long ones have two lines', () => {
  const title = 'Keep this person from writing';
  open({ options: [{ title, icon: 'copy', onPress: jest.fn() }] });
  const height = () => Number(StyleSheet.flatten(screen.getByTestId('action-sheet').props.style).height);
  const before = height();
  // No layout happens in a test, so the event is sent by hand. It climbs from the text to the
  // handler around the rows, which takes 55 points in place of the assumed 48.
  fireEvent(screen.getByText(title), 'layout', { nativeEvent: { layout: { height: ITEM_HEIGHT + 7 } } });
  expect(height()).toBe(before + 7);
});

const upright = { width: 400, height: 800 };
// The second case, traced: 12 rows of 48, a handle of 56 and a header of 36 make 668, so the top
// is 800 - 668 = 132. As 668 is more than 0.6 of 800, which is 480, the sheet opens at 400.
it.each([
  { name: 'a short list opens in full', rows: 3, window: upright, top: 600, open: 600, fits: true },
  {
    name: 'a long one halfway',
    rows: 12,
    headerHeight: 36,
    window: upright,
    top: 132,
    open: 400,
    fits: false,
  },
  { name: 'one that is too long leaves a rim', rows: 40, window: upright, top: 16, open: 400, fits: false },
  {
    name: 'a window on its side has no half',
    rows: 12,
    window: { width: 800, height: 400 },
    top: 16,
    open: 16,
    fits: false,
  },
  {
    name: 'cancel takes its place',
    rows: 3,
    hasCancel: true,
    window: upright,
    top: 536,
    open: 536,
    fits: true,
  },
])('$name', ({ name, rows, top, open, fits, ...measures }) => {
  // The handle's height is passed in because its default depends on the platform. The name is
  // taken out above only to keep it from the measures.
  expect(getSnapPoints({ ...measures, rowsHeight: rows * ITEM_HEIGHT, handleHeight: 56 })).toEqual({
    top,
    open,
    fits,
    closed: measures.window.height,
  });
});
