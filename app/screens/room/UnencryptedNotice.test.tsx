/*
 * Takes one held message through the notice with the app's own database and store; only
 * resendMessage is replaced. The message is stored as failed, NOT_ENCRYPTED brings up the notice,
 * and switching encryption on changes the keys, which sets off the attempt.
 */
import { act, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { MessageStatus } from '@/lib/messageStatus';
import { store } from '@/store';
import { encryptionSet } from '@/store/actions/encryption';
import type { ServerContext } from '@/sync/context';
import { resendMessage } from '@/sync/messages';

import { UnencryptedNotice } from './UnencryptedNotice';

jest.mock('@/sync/messages', () => ({ resendMessage: jest.fn() }));

const database = getDatabase('https://chat.example');
const messages = database.get('messages');
const context = { server: 'https://chat.example', database } as ServerContext;

it('tries a held message once when the keys have come, and ends where that fails for another reason', async () => {
  await saveBatch(database, () => [
    prepareCreate(messages, 'm1', (row) => {
      row.subscription.id = 'r1';
      Object.assign(row, { msg: '秘密', ts: new Date(), status: MessageStatus.ERROR });
    }),
  ]);
  const message = await messages.find('m1');
  const setStatus = (status: MessageStatus) =>
    database.write(() => message.update(() => void (message.status = status)));
  // The attempt goes through TEMP, where the notice must stay visible, and ends in ERROR again.
  // That last status would make the message due once more if the notice did not remember what it
  // had tried.
  jest.mocked(resendMessage).mockImplementation(async () => {
    await setStatus(MessageStatus.TEMP);
    await act(async () => {});
    expect(screen.getByTestId('room-unencrypted')).toBeVisible();
    await setStatus(MessageStatus.ERROR);
    return false;
  });

  render(
    <Provider store={store}>
      <UnencryptedNotice context={context} room={{ rid: 'r1', encrypted: true }} />
    </Provider>,
  );
  // The event must come before the dispatch: the notice stores the keys of this moment, and only a
  // later difference makes the message due.
  act(() => {
    AppEventEmitter.emit('NOT_ENCRYPTED', { id: 'm1', rid: 'r1', reason: 'Encryption_needs_password' });
  });
  await screen.findByTestId('room-unencrypted');
  act(() => void store.dispatch(encryptionSet(true, null)));
  await waitFor(() => expect(screen.queryByTestId('room-unencrypted')).toBeNull());
  // Gives a second attempt time to happen, so that the count below would show it.
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)));
  expect(resendMessage).toHaveBeenCalledTimes(1);
});
