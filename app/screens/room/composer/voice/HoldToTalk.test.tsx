/*
 * Checks that a held recording is released, not cancelled, when the app goes to the background or
 * the local login is withdrawn. The real store drives the component, while the recording logic is
 * a mock.
 */
import { act, render } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { store } from '@/store';
import { setLocalAuthenticated } from '@/store/actions/login';
import { APP_STATE } from '@/store/actionTypes';

import { createHoldToRecord } from './holdToRecord';
import { HoldToTalk } from './HoldToTalk';

// The factory hands out one shared object, so the hold that the test asks for is the very one the
// component uses.
jest.mock('./holdToRecord', () => {
  const hold = { press: jest.fn(), release: jest.fn(), cancel: jest.fn(), listen: jest.fn() };
  return { createHoldToRecord: () => hold };
});

it.each([
  { away: { type: APP_STATE.BACKGROUND }, back: { type: APP_STATE.FOREGROUND } },
  { away: setLocalAuthenticated(false), back: setLocalAuthenticated(true) },
])('whoever is away or behind the lock is not recorded ($away.type)', ({ away, back }) => {
  store.dispatch({ type: APP_STATE.FOREGROUND });
  const { release, cancel } = jest.mocked(createHoldToRecord());
  jest.clearAllMocks();
  render(
    <Provider store={store}>
      <HoldToTalk onRecorded={jest.fn()} />
    </Provider>,
  );
  // In front at mount, the component must not release anything yet.
  expect(release).not.toHaveBeenCalled();
  act(() => void store.dispatch(away));
  expect(release).toHaveBeenCalledTimes(1);
  expect(cancel).not.toHaveBeenCalled();
  act(() => void store.dispatch(back));
});
