import { showErrorAlert } from '@/lib/alert';
import { NavigationService } from '@/navigation/NavigationService';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { setMasterDetail } from '@/store/actions/app';

import { setContext } from '../context';
import { goRoom } from './goRoom';

jest.mock('@/lib/alert', () => ({ showErrorAlert: jest.fn() }));

const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
const createDirectMessage = jest.fn();
const person = {
  t: 'd',
  search: true,
  username: 'li.lei',
  fname: '李雷',
  backKey: 'ProfileView' as const,
};

beforeEach(() => {
  jest.clearAllMocks();
  setContext({ client: { createDirectMessage } } as never);
});

it.each([undefined, 'li.lei'])('starts the conversation with a person whose room id is %s', async (rid) => {
  createDirectMessage.mockResolvedValue({ success: true, room: { _id: 'r1' } });
  await goRoom({ item: { ...person, rid } });
  expect(createDirectMessage).toHaveBeenCalledWith('li.lei');
  const params = { rid: 'r1', t: 'd', name: '李雷', backKey: 'ProfileView' };
  expect(navigate).toHaveBeenCalledWith('RoomView', expect.objectContaining(params));
});

it('opens a known conversation without asking the server', async () => {
  await goRoom({ item: { ...person, rid: 'r1' }, backKey: 'SettingsView', jumpToMessageId: 'm1' });
  expect(createDirectMessage).not.toHaveBeenCalled();
  const params = { rid: 'r1', backKey: 'SettingsView', jumpToMessageId: 'm1' };
  expect(navigate).toHaveBeenCalledWith('RoomView', expect.objectContaining(params));
});

it('tells when the server refuses, and opens nothing', async () => {
  createDirectMessage.mockRejectedValue(new Refusal({ status: 400, data: { error: '不能和此人聊天' } }));
  await goRoom({ item: person });
  expect(showErrorAlert).toHaveBeenCalledWith('不能和此人聊天', expect.anything());
  expect(navigate).not.toHaveBeenCalled();
});

it('opens nothing of a server that the user has left meanwhile', async () => {
  createDirectMessage.mockImplementation(async () => {
    setContext(undefined);
    return { success: true, room: { _id: 'r1' } };
  });
  await goRoom({ item: person });
  expect(navigate).not.toHaveBeenCalled();
});

it('lets a screen open the room its own way, except beside the rooms list', async () => {
  const push = jest.fn();
  await goRoom({ item: { rid: 'r1', t: 'c', name: 'news' }, navigationMethod: push });
  expect(push).toHaveBeenCalledTimes(1);
  store.dispatch(setMasterDetail(true));
  await goRoom({ item: { rid: 'r1', t: 'c' }, navigationMethod: push });
  expect(push).toHaveBeenCalledTimes(1);
  expect(navigate).toHaveBeenCalledTimes(1);
});
