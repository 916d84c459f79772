/*
 * Runs the passcode dialog against the real store and the real passcode code, with only the secret
 * storage replaced. A test asks for a change, types digits on the drawn keys, and then looks at
 * how the request's promise ended and whether the layer is gone. Other tests end the request from
 * outside, by the lock or the login.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import type { ServerRecord } from '@/database';
import { store } from '@/store';
import { logout, setLocalAuthenticated, setUser } from '@/store/actions/login';
import { changePasscode, checkHasPasscode } from '@/sync/screenLock/localAuthentication';
import { isPasscode, removePasscode, storePasscode } from '@/sync/screenLock/passcode';

import { ChangePasscodeModal } from './ChangePasscodeModal';

// The map outlives a single test, so what one test stores is there for the next; `beforeEach`
// therefore writes the former passcode anew.
jest.mock('@/platform/secretStore', () => {
  const kept = new Map<string, string>();
  return {
    secretStore: {
      get: async (key: string) => kept.get(key) ?? null,
      set: async (key: string, value: string) => void kept.set(key, value),
      remove: async (key: string) => void kept.delete(key),
    },
  };
});

const FORMER = '135790';
const NEXT = '246802';
const layer = () => screen.queryByTestId('change-passcode');

/** Answers what becomes of the change. */
async function change(options?: { force: boolean }) {
  // Both outcomes become plain words, so a cancelled change never rejects unhandled.
  const ended = changePasscode(options).then(
    () => 'changed',
    () => 'called off',
  );
  // Lets the modal take up the request and draw before the test types.
  await act(async () => {});
  // Wrapped in an object, since an async function returning the bare promise would wait for the
  // change to end.
  return { ended };
}

async function type(digits: string) {
  for (const digit of digits) fireEvent.press(screen.getByTestId(`passcode-key-${digit}`));
  // Real time passes here, so that the step after the last digit has come before the next digits
  // are typed.
  await act(() => new Promise((resolve) => setTimeout(resolve, 250)));
}

beforeEach(async () => {
  await storePasscode(FORMER);
  render(
    <Provider store={store}>
      <ChangePasscodeModal />
    </Provider>,
  );
});

test('only who knows the present passcode chooses another', async () => {
  const { ended } = await change();
  // Typed twice at the question for the present passcode, the new one is refused both times. Only
  // after the former is entered do the same digits, typed twice, choose it.
  await type(NEXT);
  await type(NEXT);
  expect(await isPasscode(FORMER)).toBe(true);
  await type(FORMER);
  await type(NEXT);
  await type(NEXT);
  expect(await ended).toBe('changed');
  expect([await isPasscode(FORMER), await isPasscode(NEXT), layer()]).toEqual([false, true, null]);
});

test.each([
  ['the lock shows', setLocalAuthenticated(false)],
  ['its user logs out', logout()],
])('a change that is under way ends as %s', async (_, end) => {
  // Without a user id beforehand, logging out would not change the place the modal compares, and
  // nothing would end.
  act(() => void store.dispatch(setUser({ id: 'u1' })));
  const { ended } = await change();
  await type(FORMER);
  act(() => void store.dispatch(end));
  expect([await ended, layer()]).toEqual(['called off', null]);
});

test('nobody is asked for a first passcode whose login has just ended', async () => {
  await removePasscode();
  act(() => void store.dispatch(setUser({ id: 'u1' })));
  const asked = checkHasPasscode({ force: false, serverRecord: {} as ServerRecord });
  // The expectation is attached before the logout, so the rejection finds a handler when it comes.
  const ended = expect(asked).rejects.toThrow('Cancelled');
  await act(async () => void store.dispatch(logout()));
  expect(layer()).toBeNull();
  await ended;
});

test('one that is demanded ends once the app is open: it was chosen in another page', async () => {
  // While the app is locked a demanded change stays; opening the app is what calls it off.
  act(() => void store.dispatch(setLocalAuthenticated(false)));
  const { ended } = await change({ force: true });
  expect(layer()).not.toBeNull();
  act(() => void store.dispatch(setLocalAuthenticated(true)));
  expect([await ended, layer()]).toEqual(['called off', null]);
});
