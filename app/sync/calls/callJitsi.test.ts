/*
 * Checks how a room and the server's settings become a conference address, and when callJitsi goes
 * on to open it. The address cases call conferenceAddress directly. The other two tests put
 * settings into the real store, make a context around a fake client and spy on NavigationService.
 * Both switch token authentication on, so that a call has to wait for the client's answer and
 * something can change during that wait.
 */
import * as log from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { addSettings } from '@/store/actions/settings';

import { type ServerContext, setContext } from '../context';
import { callJitsi } from './callJitsi';
import { type CallRoom, conferenceAddress } from './conferenceAddress';

// callJitsi stops with an alert where there is no conference; an empty object is enough to pass
// that check.
jest.mock('@/platform/conference', () => ({ conference: {} }));

const settings = {
  Jitsi_Enabled: true,
  Jitsi_SSL: true,
  Jitsi_Domain: 'meet.example.com',
  Jitsi_URL_Room_Prefix: 'Office',
  Jitsi_URL_Room_Hash: false,
  uniqueID: 'server',
};
const direct: CallRoom = { rid: 'r/1', t: 'd', usernames: ['ana', 'bo'], name: 'bo' };
const channel: CallRoom = { rid: 'r2', t: 'c', name: 'team chat' };

// The prefix stands directly before the room's part: "Office" and "ana x bo" give
// Officeana%20x%20bo. With Jitsi_URL_Room_Hash the part is uniqueID and rid, "server" and "r/1",
// and its slash stays unencoded.
it.each([
  ['people of direct messages', direct, {}, 'https://meet.example.com/Officeana%20x%20bo'],
  ['name of a room', channel, {}, 'https://meet.example.com/Officeteam%20chat'],
  ['ids as they are', direct, { Jitsi_URL_Room_Hash: true }, 'https://meet.example.com/Officeserverr/1'],
  ['plain http', channel, { Jitsi_SSL: false }, 'http://meet.example.com/Officeteam%20chat'],
  ['calls switched off', channel, { Jitsi_Enabled: false }, undefined],
])('finds the conference: %s', (_, room, changed, address) => {
  expect(conferenceAddress(room, { ...settings, ...changed })).toBe(address);
});

it('opens no call over something else, and asks once while its user waits', async () => {
  store.dispatch(addSettings({ ...settings, Jitsi_Enabled_TokenAuth: true }));
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
  const findPlace = jest.spyOn(NavigationService, 'findPlace').mockReturnValue('room');
  // Each request leaves its resolve function here, so the test decides when a token arrives, and
  // the length tells how often one was asked for.
  const answers: ((token: string) => void)[] = [];
  const client = { methodCallWrapper: () => new Promise((resolve) => answers.push(resolve)) };
  const context = { client } as unknown as ServerContext;
  setContext(context);

  const first = callJitsi(context, channel);
  await callJitsi(context, channel);
  expect(answers).toHaveLength(1);

  findPlace.mockReturnValue('another room');
  const second = callJitsi(context, direct);
  // The first call ends here while the second still waits. It must leave isAwaited alone, since
  // that belongs to the second by now.
  answers[0]!('late');
  await first;
  expect(navigate).not.toHaveBeenCalled();
  // Had the first call cleared isAwaited, this one would send a third request.
  await callJitsi(context, direct);
  expect(answers).toHaveLength(2);
  answers[1]!('a.b.c');
  await second;
  expect(navigate.mock.calls).toEqual([['JitsiMeetView', expect.objectContaining({ rid: direct.rid })]]);
  jest.restoreAllMocks();
});

it('calls without a token when none is to be had, and not for a server that was left meanwhile', async () => {
  store.dispatch(addSettings({ ...settings, Jitsi_Enabled_TokenAuth: true }));
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
  const logEvent = jest.spyOn(log, 'logEvent');
  const client = { methodCallWrapper: jest.fn().mockRejectedValue(new Error('refused')) };
  const context = { client } as unknown as ServerContext;
  setContext(context);

  await callJitsi(context, channel, true);
  const url = 'https://meet.example.com/Officeteam%20chat';
  expect(navigate).toHaveBeenCalledWith('JitsiMeetView', { url, onlyAudio: true, rid: 'r2' });
  // The call is logged before its token is asked for, the refusal after it.
  expect(logEvent.mock.calls.flat()).toEqual(['ra_jitsi_audio', 'ra_jitsi_f']);

  client.methodCallWrapper.mockResolvedValue('a.b.c');
  await callJitsi(context, channel);
  expect(navigate).toHaveBeenLastCalledWith(
    'JitsiMeetView',
    expect.objectContaining({ url: `${url}?jwt=a.b.c` }),
  );

  // callJitsi runs as far as the token request before it hands back its promise, so the context is
  // dropped during the wait and the count stays at two.
  const late = callJitsi(context, channel);
  setContext(undefined);
  await late;
  expect(navigate).toHaveBeenCalledTimes(2);
});
