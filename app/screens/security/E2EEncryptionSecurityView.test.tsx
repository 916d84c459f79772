/*
 * Draws the encryption settings with dialog and toast, and plays one password change per outcome:
 * done, refused, unanswered, called off. Only the call that changes the password is replaced; the
 * question, the messages and the field are real.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { Cancelled } from '@/lib/cancelled';
import { Failure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { encryptionSet } from '@/store/actions/encryption';
import { setUser } from '@/store/actions/login';
import { setContext } from '@/sync/context';
import * as ownKeys from '@/sync/encryption/ownKeys';
import { DialogHost } from '@/ui/DialogHost';
import { Toast } from '@/ui/Toast';

import { E2EEncryptionSecurityView } from './E2EEncryptionSecurityView';

const field = () => screen.getByTestId('e2e-encryption-security-view-password');
const press = (text: string) => act(async () => fireEvent.press(screen.getByText(text)));

beforeEach(() => {
  // `ask` does nothing without a context, `save` nothing without a user id, and the password
  // section is drawn only while encryption is enabled.
  setContext({ server: 'https://chat.example' } as never);
  store.dispatch(setUser({ id: 'u1' }));
  store.dispatch(encryptionSet(true));
  render(
    <Provider store={store}>
      <E2EEncryptionSecurityView />
      <DialogHost />
      <Toast />
    </Provider>,
  );
});

// Each row gives the outcome, the rejection if there is one, the text the user is shown, and what
// is left in the field.
test.each([
  ['confirmed', undefined, '点对点密码修改成功!', ''],
  ['refused', new Refusal({ status: 400, data: {} }), '变更点对点密码时发生错误！', ' 新密码 '],
  [
    'never answered',
    new Failure('Answer_missing'),
    '服务器没有答复，新密码可能已经生效。请保留新旧两个密码，稍后再试一次',
    ' 新密码 ',
  ],
  ['called off', new Cancelled(), undefined, ' 新密码 '],
])('a password change that was %s', async (_, failure, told, left) => {
  const change = jest.spyOn(ownKeys, 'changePassword');
  change.mockImplementationOnce(() => (failure ? Promise.reject(failure) : Promise.resolve()));
  fireEvent.changeText(field(), ' 新密码 ');
  await press('保存修改');
  // Nothing may be sent before the user confirms.
  expect(change).not.toHaveBeenCalled();
  await press('是，我要变更');
  // The spaces around the password must arrive as typed.
  expect(change.mock.calls).toEqual([[expect.anything(), 'u1', ' 新密码 ']]);
  expect(field().props.value).toBe(left);
  if (told) expect(screen.getByText(told)).toBeTruthy();
  else expect(screen.queryByTestId('dialog')).toBeNull();
  change.mockReset();
  // Closes the error dialog before the next case.
  if (failure && told) await press('OK');
});
