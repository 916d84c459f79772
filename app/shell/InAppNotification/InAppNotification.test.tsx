/*
 * Plays notifications into the mounted banner through the app's event emitter and moves fake time
 * on to see when each comes and goes. The store is a real one, so the tests choose what the user
 * has in front by dispatching actions. Opening a room is mocked and only recorded.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';

import { AppEventEmitter } from '@/lib/appEvents';
import { appReady } from '@/store/actions/app';
import { setRoomInFront } from '@/store/actions/room';
import { createStore } from '@/store/createStore';
import { goRoom } from '@/sync/rooms/goRoom';

import { InAppNotification } from '.';

jest.mock('@/sync/rooms/goRoom', () => ({ goRoom: jest.fn() }));
jest.mock('@/screens/shared/Avatar', () => ({ Avatar: () => null }));

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
/**
 * The text serves as the message's id too, so texts within a test must differ to count as
 * different messages.
 */
const receive = (text: string, rid = 'r1', tmid?: string) =>
  act(() => {
    const payload = { _id: text, rid, tmid, type: 'd', sender: { _id: 'u2', username: 'li.lei' } };
    AppEventEmitter.emit('NotificationInApp', { text, payload });
  });

function renderHost() {
  const { store } = createStore();
  // Before the app is ready, every notification is turned down.
  store.dispatch(appReady());
  render(
    <Provider store={store}>
      <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
        <InAppNotification />
      </SafeAreaInsetsContext>
    </Provider>,
  );
  return store;
}

// Must come before the render, so that the banner's timers are fake from the start.
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('shows a message for three seconds', () => {
  renderHost();
  receive('你好');
  expect(screen.getByText('li.lei')).toBeTruthy();
  pass(2999);
  expect(screen.getByText('你好')).toBeTruthy();
  pass(1);
  // The three seconds are over at 2999 + 1; these 300 ms are for sliding out.
  pass(300);
  expect(screen.queryByText('你好')).toBeNull();
});

it('gives way to the newest of those that come meanwhile, which stays its full time', () => {
  renderHost();
  // The first is shown at once. The second is still waiting when the third takes its place, so it
  // never appears.
  ['一', '二', '三'].forEach((text) => receive(text));
  pass(300);
  expect(screen.queryByText('一')).toBeNull();
  expect(screen.getByText('三')).toBeTruthy();
  // Counted anew from when the third appeared, not from when it arrived.
  pass(2999);
  expect(screen.getByText('三')).toBeTruthy();
  pass(1);
  pass(300);
  expect(screen.queryByTestId('in-app-notification')).toBeNull();
});

it('says nothing of what stands before the user', () => {
  const store = renderHost();
  store.dispatch(setRoomInFront({ rid: 'r1' }));
  receive('你好');
  // With the room itself in front, a reply in one of its threads is silent as well.
  receive('回复', 'r1', 't1');
  store.dispatch(setRoomInFront({ rid: 'r1', tmid: 't1' }));
  receive('也是回复', 'r1', 't1');
  expect(screen.queryByTestId('in-app-notification')).toBeNull();
  // With only the thread in front, a message to the room around it is shown.
  receive('在吗');
  expect(screen.getByText('在吗')).toBeTruthy();
});

it('goes when the user opens that room by another way', () => {
  const store = renderHost();
  receive('你好');
  // Another room in front leaves the banner alone; only its own sends it away.
  act(() => void store.dispatch(setRoomInFront({ rid: 'r2' })));
  pass(300);
  expect(screen.getByText('你好')).toBeTruthy();
  act(() => void store.dispatch(setRoomInFront({ rid: 'r1' })));
  pass(300);
  expect(screen.queryByText('你好')).toBeNull();
});

it('opens the room at the message, and goes', async () => {
  renderHost();
  receive('你好');
  // The async `act` also waits for promises that the press sets going.
  await act(async () => void fireEvent.press(screen.getByTestId('in-app-notification-open')));
  expect(goRoom).toHaveBeenCalledWith(
    expect.objectContaining({
      item: { rid: 'r1', name: 'li.lei', t: 'd', prid: undefined },
      jumpToMessageId: '你好',
    }),
  );
  pass(300);
  expect(screen.queryByText('你好')).toBeNull();
});
