/*
 * Drives the real profile and settings screens by their visible texts and checks what reaches the
 * store, the navigation, the clipboard and the clearing of the cache. The store's dispatch is
 * stubbed to hand the action back, so that a press is judged by the recorded actions while the
 * state stays as it was. The dialog and toast hosts are mounted beside each screen, since
 * questions and results appear there.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { setStringAsync } from 'expo-clipboard';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';

import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { setContext } from '@/sync/context';
import * as ownKeys from '@/sync/encryption/ownKeys';
import { clearLocalData } from '@/sync/session/clearCache';
import { DialogHost } from '@/ui/DialogHost';
import { Toast } from '@/ui/Toast';

import { ProfileView } from './ProfileView';
import { SettingsView } from './SettingsView';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));
jest.mock('@/sync/session/clearCache', () => ({ clearLocalData: jest.fn() }));

const props: any = { navigation: { navigate: jest.fn(), setOptions: jest.fn() } };
const dispatch = jest.spyOn(store, 'dispatch').mockImplementation((action) => action);

function open(Screen: ComponentType<any>) {
  // The spy is shared by the tests of this file: calls recorded earlier would break the checks
  // that nothing was dispatched.
  dispatch.mockClear();
  render(
    <Provider store={store}>
      <Screen {...props} />
      <DialogHost />
      <Toast />
    </Provider>,
  );
}
/**
 * getByText throws on no match and on several, so a press also proves that the text is there
 * exactly once.
 */
const press = (text: string | RegExp) => fireEvent.press(screen.getByText(text));

test('logging out asks first, and warns of what it would take along', async () => {
  setContext({ server: 'https://chat.example' } as never);
  const unsaved = jest.spyOn(ownKeys, 'isPasswordUnsaved').mockResolvedValue(false);
  open(ProfileView);
  // The dialog comes only after isPasswordUnsaved has resolved; the async act lets that happen
  // before the answer is looked up.
  await act(async () => press('退出登录'));
  press('取消');
  expect(dispatch).not.toHaveBeenCalled();

  await act(async () => press('退出登录'));
  // The question repeats the button's text, on which `press` would throw. The dialog host is
  // rendered after the screen, so the last match is the answer.
  fireEvent.press(screen.getAllByText('退出登录').at(-1)!);
  expect(dispatch.mock.calls).toEqual([[expect.objectContaining({ type: 'LOGOUT' })]]);

  dispatch.mockClear();
  unsaved.mockResolvedValue(true);
  const navigate = jest.spyOn(NavigationService, 'navigate').mockReturnValue();
  await act(async () => press('退出登录'));
  press('保存密码');
  expect(navigate).toHaveBeenCalledWith('E2ESaveYourPasswordView');
  expect(dispatch).not.toHaveBeenCalled();
});

test('whoever presses again while a logout is being prepared is asked once, and as soon as for the first press', async () => {
  setContext({ server: 'https://chat.example' } as never);
  // Assigned when the mock is first called, so it can be used only after the first press.
  let answer!: (isUnsaved: boolean) => void;
  const slowly = () => new Promise<boolean>((resolve) => (answer = resolve));
  // The first check hangs until `answer` is called, later ones resolve at once. A second press
  // that checked on its own would therefore show its dialog before the first.
  jest.spyOn(ownKeys, 'isPasswordUnsaved').mockResolvedValue(false).mockImplementationOnce(slowly);
  open(ProfileView);
  await act(async () => press('退出登录'));
  await act(async () => press('退出登录'));
  expect(screen.queryByText('取消')).toBeNull();
  await act(async () => answer(false));
  press('取消');
  // One answer must close everything: a second dialog waiting behind the first would show up here.
  expect(screen.queryByText('取消')).toBeNull();

  // The guard against double presses has to end with the answer, so a later press asks again.
  await act(async () => press('退出登录'));
  press('取消');
});

test('the prominent answer keeps the account, the other deletes it', () => {
  // The stub would swallow setUser, and the deletion reads id and token from the state. The real
  // dispatch is put back for this one action and stubbed again after it.
  dispatch.mockRestore();
  store.dispatch(setUser({ id: 'u1', token: 'secret', username: 'demo' }));
  const deleting = jest.spyOn(store, 'dispatch').mockImplementation((action) => action);
  open(ProfileView);
  press('删除账号');
  press('取消操作');
  expect(deleting).not.toHaveBeenCalled();

  press('删除账号');
  press('确认删除账户');
  expect(deleting.mock.calls).toEqual([[expect.objectContaining({ token: { token: 'secret', uid: 'u1' } })]]);
});

test('the cache is cleared once the user agrees', () => {
  open(SettingsView);
  press('清除本机缓存');
  press('取消');
  expect(clearLocalData).not.toHaveBeenCalled();

  press('清除本机缓存');
  press('清除');
  expect(clearLocalData).toHaveBeenCalledTimes(1);
});

test('copying the version tells how it went', async () => {
  open(SettingsView);
  await act(async () => press(/^App版本:/));
  expect(screen.getByText('已复制到剪贴板!')).toBeTruthy();

  // Fails a single copy, so the same press must now end in the other toast.
  jest.mocked(setStringAsync).mockRejectedValueOnce(new Error('denied'));
  await act(async () => press(/^App版本:/));
  expect(screen.getByText('复制出现错误!')).toBeTruthy();
});
