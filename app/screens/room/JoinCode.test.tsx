/*
 * Walks one JoinCode dialog through a refused code, a cancel, a second opening and an accepted
 * code. The steps build on each other, because the text kept over the cancel is what the second
 * opening is checked for.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { createRef } from 'react';
import { Provider } from 'react-redux';

import i18n from '@/i18n';
import { store } from '@/store';
import { setContext } from '@/sync/context';

import { JoinCode, type JoinCodeHandle } from './JoinCode';

const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

it('keeps asking until the code is right, and what was typed over a cancel', async () => {
  // Fails for any other code by throwing an object with a status, as a refused request would.
  const joinRoom = jest.fn(async (_rid: string, code: string) => {
    if (code !== 'right') throw { status: 400, data: {} };
  });
  // Holds just what the dialog needs to send its request, hence the cast.
  setContext({ server: 'https://chat.example.com', client: { joinRoom }, database: {} } as never);
  const onJoin = jest.fn();
  const dialog = createRef<JoinCodeHandle>();
  render(
    <Provider store={store}>
      <JoinCode ref={dialog} rid="room" t="c" onJoin={onJoin} />
    </Provider>,
  );
  expect(screen.queryByTestId('join-code')).toBeNull();

  act(() => dialog.current?.show());
  fireEvent.changeText(screen.getByTestId('join-code-input'), 'wrong');
  press('join-code-submit');
  expect(await screen.findByText(i18n.t('Code_or_password_invalid'))).toBeTruthy();
  expect(onJoin).not.toHaveBeenCalled();

  press('join-code-cancel');
  expect(screen.queryByTestId('join-code')).toBeNull();
  act(() => dialog.current?.show());
  // Cancel only hides the dialog. The component stays mounted, and its state with it.
  expect(screen.getByTestId('join-code-input').props.value).toBe('wrong');

  fireEvent.changeText(screen.getByTestId('join-code-input'), 'right');
  // The keyboard's way to submit, where the first try used the button.
  fireEvent(screen.getByTestId('join-code-input'), 'submitEditing');
  await waitFor(() => expect(onJoin).toHaveBeenCalledTimes(1));
  expect(screen.queryByTestId('join-code')).toBeNull();
  expect(joinRoom).toHaveBeenLastCalledWith('room', 'right', 'c');
});
