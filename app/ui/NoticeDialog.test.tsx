/*
 * Checks the dialog through its handle: one answer for a showing, what a second `show` replaces
 * while it is open, and that a callback may open it anew. `setUp` draws the dialog and returns its
 * `show` for the tests to call.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { Text } from 'react-native';

import { NoticeDialog, type NoticeDialogHandle } from './NoticeDialog';

const body = (text: string) => <Text>{text}</Text>;

function setUp() {
  const ref = createRef<NoticeDialogHandle>();
  render(<NoticeDialog ref={ref} />);
  // `act` has the state change drawn before the next line looks at the screen.
  const show: NoticeDialogHandle['show'] = (...args) => act(() => ref.current!.show(...args));
  return show;
}

it('closes before the first callback runs and calls back once', () => {
  const confirm = jest.fn();
  const show = setUp();
  show('New version', body('Faster'), 'Update', 'Later', confirm);
  expect(screen.queryByText('Later')).toBeNull();

  const button = screen.getByText('Update');
  // One `act` around both presses holds back the redraw, so the second reaches the same button and
  // must be stopped by the dialog itself.
  act(() => {
    fireEvent.press(button);
    fireEvent.press(button);
  });
  expect(confirm).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('New version')).toBeNull();
});

it('while open takes a new body and new callbacks, and keeps title and labels', () => {
  const [oldConfirm, confirm, cancel] = [jest.fn(), jest.fn(), jest.fn()];
  const show = setUp();
  show('First', body('one'), 'Yes', 'No', oldConfirm);
  show('Second', body('two'), 'Sure', 'Never', confirm, cancel);

  expect(screen.getByText('First')).toBeTruthy();
  expect(screen.getByText('two')).toBeTruthy();
  expect(screen.queryByText('one')).toBeNull();
  fireEvent.press(screen.getByText('No'));
  expect(cancel).toHaveBeenCalledTimes(1);

  // The press on No closed the dialog, so this showing takes its title and labels too.
  show('Third', body('three'), 'Fine', '', confirm, null);
  fireEvent.press(screen.getByText('Fine'));
  expect(confirm).toHaveBeenCalledTimes(1);
  expect(oldConfirm).not.toHaveBeenCalled();
});

it('can be shown again by its own callback', () => {
  const show = setUp();
  // The dialog must close before it calls back: if it closed afterwards, Second would be taken
  // away at once.
  show('First', null, 'Next', '', () => show('Second', null, 'Done', ''));
  fireEvent.press(screen.getByText('Next'));
  expect(screen.getByText('Second')).toBeTruthy();
});
