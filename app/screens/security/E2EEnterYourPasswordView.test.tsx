/*
 * Holds a try of the password open by hand, so that the screen can be looked at while it waits.
 * The submit goes through the real store and encryptionWatcher, and just unlockKeys is replaced.
 * Both rows expect the same: whether the try answers false or throws, the button stops being busy
 * and a further submit gets through.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { store, watch } from '@/store';
import { setUser } from '@/store/actions/login';
import { setContext } from '@/sync/context';
import { encryptionWatcher } from '@/sync/encryption/encryptionWatcher';
import * as ownKeys from '@/sync/encryption/ownKeys';
import { DialogHost } from '@/ui/DialogHost';

import { E2EEnterYourPasswordView } from './E2EEnterYourPasswordView';

test.each([
  ['is wrong', (resolve: (isRight: boolean) => void) => resolve(false)],
  ['could not be tried', (_resolve: unknown, reject: (error: Error) => void) => reject(new Error('offline'))],
])('a password is tried once at a time, and again where it %s', async (_outcome, settle) => {
  // One function for each call of unlockKeys, which settles it as the row says. Until the test
  // calls it, that try stays open.
  const end: (() => void)[] = [];
  const unlock = jest
    .spyOn(ownKeys, 'unlockKeys')
    .mockImplementation(() => new Promise((...both) => end.push(() => settle(...both))));
  // Spying again gives back the spy of the row before unless it was restored, and its calls would
  // count here.
  unlock.mockClear();
  setContext({ server: 'https://chat.example' } as never);
  store.dispatch(setUser({ id: 'u1' }));
  const watching = watch(encryptionWatcher);
  render(
    <Provider store={store}>
      <E2EEnterYourPasswordView navigation={{ pop: jest.fn() } as never} route={{} as never} />
      <DialogHost />
    </Provider>,
  );
  const field = screen.getByTestId('e2e-enter-your-password-view-password');
  const confirm = () => screen.getByTestId('e2e-enter-your-password-view-confirm');
  const enter = () => act(async () => void fireEvent(field, 'submitEditing'));

  fireEvent.changeText(field, '我的密码');
  await enter();
  expect(confirm()).toBeBusy();
  // Sent while the first try is open: it must not reach unlockKeys, so the count stays at 1.
  await enter();
  expect(unlock).toHaveBeenCalledTimes(1);
  await act(async () => end[0]!());
  expect(confirm()).not.toBeBusy();
  await enter();
  expect(unlock).toHaveBeenCalledTimes(2);
  // The store outlives the row. A watcher left running would answer the submits of the next row
  // too, and the counts would be wrong.
  act(() => watching.cancel());
});
