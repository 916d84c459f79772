/*
 * Runs the lock with its real passcode check, on top of a fake for biometrics and a secret store
 * in memory. A test sends the request as an event, presses keys, and reads from the submit mock
 * whether the user got through.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { AppEventEmitter } from '@/lib/appEvents';
import { biometrics } from '@/platform/biometrics';
import { store } from '@/store';
import { storePasscode } from '@/sync/screenLock/passcode';

import { ScreenLockModal } from './ScreenLockModal';

jest.mock('@/platform/biometrics', () => ({ biometrics: { recognise: jest.fn() } }));
// The map is made inside the factory because Jest lifts this call above the imports, before the
// constants of the file exist. It lasts for all tests of the file.
jest.mock('@/platform/secretStore', () => {
  const kept = new Map<string, string>();
  return {
    secretStore: {
      get: async (key: string) => kept.get(key) ?? null,
      set: async (key: string, value: string) => void kept.set(key, value),
    },
  };
});

const recognise = jest.mocked(biometrics.recognise);
const KEYPAD = 'passcode-keypad';

async function ask(hasBiometry: boolean) {
  const submit = jest.fn();
  render(
    <Provider store={store}>
      <ScreenLockModal />
    </Provider>,
  );
  await act(async () => AppEventEmitter.emit('LOCAL_AUTHENTICATE', { submit, hasBiometry }));
  return submit;
}

/**
 * Presses the digits without a pause, then waits 250 ms of real time for the keypad and the
 * asynchronous check to finish.
 */
async function type(digits: string) {
  for (const digit of digits) fireEvent.press(screen.getByTestId(`passcode-key-${digit}`));
  await act(() => new Promise((resolve) => setTimeout(resolve, 250)));
}

test('the device offers to recognise the user by itself; refused, it leaves the keypad', async () => {
  recognise.mockResolvedValueOnce(false);
  const submit = await ask(true);
  expect(recognise).toHaveBeenCalledTimes(1);
  expect(submit).not.toHaveBeenCalled();

  recognise.mockResolvedValueOnce(true);
  await act(async () => void fireEvent.press(screen.getByTestId('passcode-key-fingerprint')));
  expect(submit).toHaveBeenCalledTimes(1);
  expect(screen.queryByTestId(KEYPAD)).toBeNull();
});

test('digits typed too many change nothing, and only the passcode opens', async () => {
  await storePasscode('135790');
  const submit = await ask(false);
  // The first six digits are the passcode. The seventh arrives while they are being checked, and
  // must neither spoil that entry nor cause a second submit.
  await type('1357901');
  expect(submit).toHaveBeenCalledTimes(1);

  const again = await ask(false);
  // Wrong in the last digit alone. The right passcode typed next must count as a fresh entry.
  await type('135791');
  expect(again).not.toHaveBeenCalled();
  await type('135790');
  expect(again).toHaveBeenCalledTimes(1);
});
