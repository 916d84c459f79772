/*
 * Checks what may and may not overwrite the username field, and what a save leads to. The server
 * calls are stubs; the suggestion is either held back until the test releases it or refused.
 */
import { act, screen } from '@testing-library/react-native';

import { Refusal } from '@/platform/refusal';
import { setUser } from '@/store/actions/login';

import { SetUsernameView } from './SetUsernameView';
import { press, renderScreen, type } from './testScreen';

const INPUT = 'set-username-view-input';

test.each([
  { typed: '', shown: 'user.8000' },
  { typed: 'xiaoming', shown: 'xiaoming' },
])('a late suggestion leaves "$shown" in the field', async ({ typed, shown }) => {
  // Does nothing until the screen asks for a suggestion; then it becomes the resolver of that
  // request. So the typing below comes before the reply.
  let suggest = (_: object) => {};
  const getUsernameSuggestion = jest.fn(() => new Promise<object>((resolve) => (suggest = resolve)));
  renderScreen(<SetUsernameView />, { getUsernameSuggestion });
  type(INPUT, typed);
  await act(async () => suggest({ success: true, result: 'user.8000' }));
  expect(screen.getByTestId(INPUT)).toHaveProp('value', shown);
});

test('a taken name is told and can be changed; a saved one logs in anew', async () => {
  const saveUserProfile = jest
    .fn()
    .mockRejectedValueOnce(new Refusal({ status: 400, data: { success: false, error: '该用户名已被使用' } }))
    .mockResolvedValue({ success: true });
  // A refused suggestion must not get in the way: the field just stays empty for the user's own
  // name.
  const getUsernameSuggestion = jest.fn().mockRejectedValue(new Refusal({ status: 400, data: {} }));
  const { store, dispatch } = renderScreen(<SetUsernameView />, { getUsernameSuggestion, saveUserProfile });
  // The submit throws without a token, so one has to be in the store before the first press.
  await act(async () => void store.dispatch(setUser({ token: 'new-token' })));
  type(INPUT, 'xiaoming');

  await act(async () => press('set-username-view-submit'));
  expect(screen.getByText('该用户名已被使用')).toBeTruthy();
  expect(screen.getByTestId(INPUT)).toHaveProp('value', 'xiaoming');
  expect(screen.getByTestId('set-username-view-submit')).not.toBeBusy();

  // The same name again: only the first save was set to be refused.
  await act(async () => press('set-username-view-submit'));
  expect(saveUserProfile).toHaveBeenLastCalledWith({ username: 'xiaoming' });
  expect(dispatch.mock.lastCall?.[0]).toMatchObject({ credentials: { resume: 'new-token' } });
});
