/*
 * Drives the member actions without a screen: a test renders the hook, takes the options handed to
 * a mocked action sheet and presses them by title. Results are read from mocks for client calls,
 * toasts, alerts and removals from the list. The alert spy confirms each question at once unless a
 * test overrides it, so pressing an option usually runs it to the end.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';
import * as alert from '@/platform/alert';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { loginSuccess } from '@/store/actions/login';
import { setContext } from '@/sync/context';
import { useActionSheet } from '@/ui/ActionSheet';

import { useMemberActions } from './useMemberActions';

jest.mock('@/ui/ActionSheet', () => ({ useActionSheet: jest.fn() }));
jest.mock('../findTeamRooms', () => ({ findTeamRooms: async () => [] }));

const showActionSheet = jest.fn();
jest.mocked(useActionSheet).mockReturnValue({ showActionSheet, hideActionSheet() {} });
const toast = jest.fn();
AppEventEmitter.on('Toast', toast);
const showAlert = jest.spyOn(alert, 'showAlert');
const drop = jest.fn();
/**
 * One mock stands behind all five client methods, so a test can count server calls without knowing
 * which method an option uses.
 */
const call = jest.fn();
const client = {
  ignoreUser: call,
  toggleMuteUserInRoom: call,
  toggleRoomOwner: call,
  removeUserFromRoom: call,
  removeTeamMember: call,
};
// Without a context `run` returns before it calls anything.
setContext({ client } as never);
store.dispatch(loginSuccess({ id: 'me', username: 'me' } as never));

beforeEach(() => {
  // Forgets the recorded calls but keeps implementations, so the sheet mock set up above goes on
  // answering.
  jest.clearAllMocks();
  // The user agrees to whatever is asked.
  showAlert.mockImplementation(({ buttons }) => {
    void buttons?.at(-1)?.onPress?.();
    return 0;
  });
});

const member = { _id: 'u1', username: 'han.mei', name: '韩梅' };
const channel = { t: 'c', name: 'books' };
const team = { t: 'p', name: 'authors', teamId: 't1', teamMain: true };

/** The sheet's options for a member, by their titles. */
function open(room: object, { may = true, who = member } = {}) {
  const situation = {
    rid: 'r1',
    room,
    // Gives the same answer for every permission, so the options that need one appear together or
    // not at all.
    may: () => may,
    roles: {},
    reloadRoles() {},
    drop,
  };
  const { result } = renderHook(() => useMemberActions(situation), {
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  });
  result.current(who);
  const { options } = showActionSheet.mock.lastCall[0] as { options: { title: string; onPress(): void }[] };
  // Keyed by title, so two options with the same title would collapse into one.
  return Object.fromEntries(options.map(({ title, onPress }) => [title, onPress]));
}

test.each([
  { room: channel, may: false, offered: ['发起私聊', '忽略'] },
  { room: channel, may: false, who: { _id: 'me', username: 'me' }, offered: ['发起私聊'] },
  {
    room: { ...channel, muted: ['han.mei'], ignored: ['u1'] },
    offered: ['发起私聊', '取消忽略', '取消静音', '所有者', '群主', '管理员', '从群中移除'],
  },
])('offers $offered', ({ offered, room, ...who }) => {
  // The keys keep the order of insertion, so this checks the order of the options as well.
  expect(Object.keys(open(room, who as object))).toEqual(offered);
});

test('what was offered for a channel is not done to the team that it has become', () => {
  const room = { ...channel, teamMain: false };
  const remove = open(room)['从群中移除']!;
  // Changed in place, because the option already taken holds this same object. The confirmation is
  // answered after this, and the kind check then compares false with true.
  room.teamMain = true;
  remove();
  expect(call).not.toHaveBeenCalled();
  expect(showAlert.mock.lastCall![0].message).toContain('转化');
});

test.each([
  { title: '静音', room: channel },
  { title: '取消静音', room: { ...channel, muted: ['han.mei'] } },
  { title: '从群中移除', room: channel },
  { title: '从群中移除', room: team },
])('the question about $title in $room.name says whom it is about', async ({ title, room }) => {
  const ask = async (who: typeof member) => {
    // Replaces the agreeing answer, so the question stays open and remains the last alert. The
    // next `beforeEach` restores the agreement.
    showAlert.mockClear().mockReturnValue(0);
    open(room, { who })[title]!();
    await waitFor(() => expect(showAlert).toHaveBeenCalled());
    return showAlert.mock.lastCall![0].title;
  };
  expect(await ask(member)).toBe('韩梅');
  // An empty name, not just a missing one, has to fall back to the username.
  expect(await ask({ ...member, name: '' })).toBe('han.mei');
});

describe.each([
  { title: '忽略', room: channel },
  { title: '静音', room: channel },
  { title: '所有者', room: channel },
  { title: '从群中移除', room: channel, drops: true },
  { title: '从群中移除', room: team, drops: true },
])('$title in $room.name', ({ title, room, drops = false }) => {
  const press = async (times = 1) => {
    const run = open(room)[title]!;
    // The presses follow one another without a pause, so the second comes while the first is still
    // under way.
    for (let count = 0; count < times; count++) run();
    await waitFor(() => expect(call).toHaveBeenCalled());
    // Lets everything that follows the client's answer settle before a test looks at the mocks.
    await act(async () => {});
  };
  // Confirmations are alerts too, titled with the member's name, so only the given heading is
  // counted.
  const countAlerts = (heading: string) =>
    showAlert.mock.calls.filter(([options]) => options.title === heading).length;

  it('says that it was done, and does it once however often it is pressed', async () => {
    let finish = () => {};
    // Stays pending until `finish` is called, which holds the action open for the second press and
    // for the check that no toast comes early.
    call.mockReturnValue(new Promise<void>((resolve) => (finish = resolve)));
    await press(2);
    expect(toast).not.toHaveBeenCalled();
    await act(async () => finish());
    expect(call).toHaveBeenCalledTimes(1);
    expect(toast).toHaveBeenCalledTimes(1);
    expect(drop).toHaveBeenCalledTimes(drops ? 1 : 0);
  });

  it('claims and changes nothing when the second factor is called off', async () => {
    call.mockRejectedValue(new Cancelled());
    await press();
    expect(toast).not.toHaveBeenCalled();
    expect(drop).not.toHaveBeenCalled();
    expect(countAlerts('错误提示') + countAlerts('无法移除')).toBe(0);
  });

  it('tells a refusal', async () => {
    call.mockRejectedValue(new Refusal({ data: { success: false, error: 'last-owner-can-not-be-removed' } }));
    await press();
    expect(toast).not.toHaveBeenCalled();
    expect(drop).not.toHaveBeenCalled();
    // Either heading will do, but there must be exactly one such alert.
    expect(countAlerts('错误提示') + countAlerts('无法移除')).toBe(1);
  });
});
