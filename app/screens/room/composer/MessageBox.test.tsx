/*
 * Draws the composer over a database and a store that the whole file shares, and follows a text
 * from the field to onSubmit, to runSlashCommand or back into a draft. A test makes its room,
 * opens the box, lets an empty act() settle what the first render began, and then types and sends.
 * Promises that a test settles by hand hold a submit or the room's queue open, so that leaving,
 * returning or typing can happen meanwhile. Rooms get new ids and calls are cleared before each
 * test, but settings and stored rows stay for the tests after.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { endTimers } from '@/lib/testTimers';
import { showAlert } from '@/platform/alert';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { addSettings } from '@/store/actions/settings';
import { type ServerContext, setContext } from '@/sync/context';
import { inTurn } from '@/sync/messages';

import type { Reply } from './composeMessage';
import { findReply, keepDraft, keepReply } from './drafts';
import { MessageBox, type MessageBoxProps } from './MessageBox';

// The box is drawn without a navigator, where the real useIsFocused would throw. The rest of the
// module stays real.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
// Jest lifts this call above the imports, so the factory has to require the mock itself.
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
// A question to the user goes no further than this mock; a test answers it by calling onPress of a
// button it was given.
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn(), setAlertOwner() {} }));

const database = getDatabase('https://chat.example');
const rooms = database.get('subscriptions');
const runSlashCommand = jest.fn();
/**
 * getRoomInfo answers that no room is encrypted, so a test that needs encryption sets it on the
 * stored row, on the room prop or on both.
 */
const context = {
  server: 'https://chat.example',
  database,
  client: { runSlashCommand, onStreamData() {}, getRoomInfo: async () => ({ room: { encrypted: false } }) },
} as unknown as ServerContext;
setContext(context);

afterAll(endTimers);

let made = 0;

/** Each story has a room of its own. */
async function makeRoom(draftMessage: string | null = null, encrypted = false) {
  // Counts up through the whole file (room1, room2 and so on), because the rows of earlier tests
  // are still in the database.
  const rid = `room${++made}`;
  await saveBatch(database, () => [
    prepareCreate(rooms, rid, (room) =>
      Object.assign(room, { rid, t: 'c', name: rid, draftMessage, encrypted }),
    ),
  ]);
  return rid;
}

/**
 * Reads the room's own row. A thread's draft does not show here.
 */
const draftOf = async (rid: string) => (await rooms.find(rid)).draftMessage;

/**
 * Draws the box with a parent that only records: onReplyChange is a mock, so a reply stays in the
 * props until the test itself changes it.
 */
function open(rid: string, props: Partial<MessageBoxProps> = {}) {
  const onSubmit = jest.fn(async () => {});
  const onReplyChange = jest.fn();
  const draw = (more: Partial<MessageBoxProps> = {}) => (
    <Provider store={store}>
      <MessageBox
        context={context}
        rid={rid}
        room={{ rid, t: 'c', name: 'dev' }}
        onReplyChange={onReplyChange}
        onSubmit={onSubmit}
        {...props}
        {...more}
      />
    </Provider>
  );
  const view = render(draw());
  return {
    ...view,
    onSubmit,
    onReplyChange,
    // Overrides the props of open() for this one drawing and does not add up: after change({ rid:
    // there }), a change({ room }) is back at the first rid. A key given as undefined does
    // override, which is how a reply is taken away.
    change: (more: Partial<MessageBoxProps>) => view.rerender(draw(more)),
  };
}

/**
 * The pattern fits the field of a room and that of a thread. As screen means the latest render, an
 * earlier box that is still mounted needs its own queries.
 */
const field = () => screen.getByTestId(/^messagebox-input/);
/**
 * Sets the whole text and does not append: type('a') and then type('ab') leaves "ab".
 */
const type = (text: string) => fireEvent(field(), 'change', { nativeEvent: { text } });
const send = () => fireEvent.press(screen.getByTestId('messagebox-send-message'));
const shows = (text: string) => waitFor(() => expect(field()).toHaveDisplayValue(text));

// Forgets the calls but not the answers: a mockReturnValue on runSlashCommand lives on into later
// tests, so a test that runs a command sets its own.
beforeEach(() => jest.clearAllMocks());

it('keeps what was typed in a room for that room, until it is sent', async () => {
  const [here, there] = [await makeRoom(), await makeRoom('之前的草稿')];
  const { change, unmount } = open(here);
  // Lets the loading of the draft settle first, so that the typing comes after it.
  await act(async () => {});
  type('还没写完');
  // Another rid gives PlaceMessageBox another key, so the box is mounted anew and its state is
  // lost. The text can come back only from the draft.
  change({ rid: there });
  await shows('之前的草稿');
  change({ rid: here });
  await shows('还没写完');
  send();
  // Leaves at once after sending: the emptied draft must still reach the row.
  unmount();
  await waitFor(async () => expect(await draftOf(here)).toBeNull());
  expect(await draftOf(there)).toBe('之前的草稿');
});

it('sends in secret what was written in secret, though the room is encrypted no more', async () => {
  const rid = await makeRoom(null, true);
  const room = { rid, t: 'p', name: 'dev' };
  const { change, onSubmit, unmount } = open(rid, { room: { ...room, encrypted: true } });
  await act(async () => {});
  type('秘密一');
  // The room turns plain between typing and sending. What counts is how it was while the text was
  // written.
  change({ room });
  send();
  expect(onSubmit).toHaveBeenLastCalledWith(expect.objectContaining({ text: '秘密一', isSecret: true }));
  type('公开');
  send();
  // Compares the whole message, so an isSecret left over from the text before would fail here.
  expect(onSubmit).toHaveBeenLastCalledWith({ text: '公开', tshow: false });

  change({ room: { ...room, encrypted: true } });
  // submit() stops at a blank text and never comes to secrecy.take(). The blank must not hand its
  // secrecy on to the next text.
  type(' ');
  send();
  change({ room });
  type('也公开');
  send();
  expect(onSubmit).toHaveBeenLastCalledWith({ text: '也公开', tshow: false });

  change({ room: { ...room, encrypted: true } });
  type('秘密二');
  unmount();
  // A new box in a plain room: that the text is secret has to come back together with the draft,
  // and to outlast further typing.
  const later = open(rid, { room });
  await shows('秘密二');
  type('秘密二，续');
  send();
  expect(later.onSubmit).toHaveBeenLastCalledWith(expect.objectContaining({ isSecret: true }));
});

it('keeps a thread’s draft apart from the room’s, also when the thread is not stored', async () => {
  const rid = await makeRoom('in the room');
  const thread = open(rid, { tmid: 'head' });
  await act(async () => {});
  expect(field()).toHaveDisplayValue('');
  type('in the thread');
  thread.unmount();
  // Opens and leaves the room in between, so that its draft gets the chance to disturb the
  // thread's.
  open(rid).unmount();

  const again = open(rid, { tmid: 'head' });
  await shows('in the thread');
  send();
  again.unmount();
  const { unmount } = open(rid, { tmid: 'head' });
  // An empty field would satisfy shows('') at once, so a draft that is wrongly still there gets
  // time to load first.
  await act(async () => {});
  await shows('');
  unmount();
  expect(await draftOf(rid)).toBe('in the room');
});

it('ends a thread’s draft as that is sent, not when the app gets round to it: it may be killed before', async () => {
  const place = { rid: await makeRoom(), tmid: 'answered' };
  open(place.rid, place);
  await act(async () => {});
  type('sent once');
  // The empty write takes its turn behind writes already queued. The copied context is another
  // object, so nothing held under the identity of the first one can answer in place of the
  // database.
  const stored = async () => {
    await database.write(async () => {});
    return keepDraft({ ...context }, place).load();
  };
  await waitFor(async () => expect(await stored()).toBe('sent once'));
  // The box stays mounted, so unmounting cannot be what ends the draft; send() flushes it right
  // after calling onSubmit.
  send();
  await act(async () => {});
  expect(await stored()).toBe('');
});

it('stores a draft while the user still types', async () => {
  const rid = await makeRoom();
  open(rid);
  await act(async () => {});
  type('a');
  type('ab');
  await waitFor(async () => expect(await draftOf(rid)).toBe('ab'));
});

it('clears the field at once and sends only what holds text', async () => {
  const { onSubmit } = open(await makeRoom());
  await act(async () => {});
  // Never settles: neither the clearing of the field nor the next message may wait for the one
  // before.
  onSubmit.mockReturnValue(new Promise(() => {}));
  type('第一条');
  send();
  expect(field()).toHaveDisplayValue('');
  expect(onSubmit).toHaveBeenLastCalledWith({ text: '第一条', tshow: false });
  type('second');
  send();
  expect(onSubmit).toHaveBeenLastCalledWith({ text: 'second', tshow: false });
  // A blank text is cleared from the field like any other but not submitted, so the count below
  // stays at 2.
  type(' \n ');
  send();
  expect(field()).toHaveDisplayValue('');
  expect(onSubmit).toHaveBeenCalledTimes(2);
});

const refused = new Error('disk full');

it('gives back texts that could not be stored, in their order and before what was typed since', async () => {
  const { onSubmit } = open(await makeRoom());
  await act(async () => {});
  let refuse = () => {};
  // All three sends get this same promise, so a single refuse() rejects them together and their
  // texts come back one right after the other.
  onSubmit.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(refused))));
  for (const text of ['first', 'second', 'third']) {
    type(text);
    send();
  }
  type('next');
  await act(async () => refuse());
  await shows('first\nsecond\nthird\nnext');
});

it('gives texts back to their room when the user has gone elsewhere', async () => {
  const [here, there] = [await makeRoom(), await makeRoom()];
  const { onSubmit, change } = open(here);
  await act(async () => {});
  let refuse = () => {};
  onSubmit.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(refused))));
  for (const text of ['first', 'second', 'third']) {
    type(text);
    send();
  }
  // The box that sent is gone when the refusal comes, so the texts must go to the draft of their
  // room and not into the field now open.
  change({ rid: there });
  await act(async () => refuse());
  await waitFor(async () => expect(await draftOf(here)).toBe('first\nsecond\nthird'));
  expect(field()).toHaveDisplayValue('');
});

it('gives a text back to the field that is open when the user has returned', async () => {
  const [here, there] = [await makeRoom(), await makeRoom()];
  const { onSubmit, change } = open(here);
  await act(async () => {});
  let refuse = () => {};
  onSubmit.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(refused))));
  type('important');
  send();
  change({ rid: there });
  // Back in the same room, but in a newly mounted box. The refusal reaches the closure of the old
  // one, and the text must still appear in the new field.
  change({ rid: here });
  await act(async () => {});
  type('next');
  await act(async () => refuse());
  await shows('important\nnext');
});

it('takes over what was written, sent or refused where the same room was open above', async () => {
  const rid = await makeRoom();
  const below = open(rid);
  await act(async () => {});
  // Asks the lower box through its own queries, since screen now means the one opened above it.
  const showsBelow = (text: string) =>
    waitFor(() => expect(below.getByTestId('messagebox-input')).toHaveDisplayValue(text));
  type('开头');
  const first = open(rid);
  await shows('开头');
  type('开头和结尾');
  first.unmount();
  await showsBelow('开头和结尾');

  const second = open(rid);
  await shows('开头和结尾');
  let refuse = () => {};
  second.onSubmit.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(refused))));
  send();
  // Closed while the submit is pending: the lower box first shows the field emptied by sending,
  // then the text that the refusal returns.
  second.unmount();
  await showsBelow('');
  await act(async () => refuse());
  await showsBelow('开头和结尾');
});

describe('a text with a slash', () => {
  beforeAll(() =>
    saveBatch(database, () => [prepareCreate(database.get('slash_commands'), 'shrug', () => {})]),
  );

  // The last text does not start with a slash, so send() looks for no command in it. The others
  // are looked up and, as none is found, go on to onSubmit.
  it.each(['/ hello', '/', '/home/me', '//', 'a /shrug'])('%s is a message', async (text) => {
    const { onSubmit } = open(await makeRoom());
    await act(async () => {});
    type(text);
    send();
    await waitFor(() => expect(onSubmit).toHaveBeenCalledWith({ text, tshow: false }));
    expect(runSlashCommand).not.toHaveBeenCalled();
  });

  // The spaces around the parameters are dropped. "/shr" is not among the stored commands and is
  // still run, unlike in an encrypted room further down.
  it.each([
    ['/shrug  so it goes ', 'shrug', 'so it goes'],
    ['/shr', 'shr', ''],
  ])('%s is a command', async (text, name, params) => {
    runSlashCommand.mockResolvedValue({ success: true });
    const rid = await makeRoom();
    const { onSubmit } = open(rid, { tmid: 'head' });
    await act(async () => {});
    type(text);
    send();
    await waitFor(() =>
      expect(runSlashCommand).toHaveBeenCalledWith(name, rid, params, expect.any(String), 'head'),
    );
    expect(onSubmit).not.toHaveBeenCalled();
  });

  // The second text has no slash but finds the search for "/home/me" under way and queues behind
  // it. The fourth waits for the search about "/shrug", not for its run, which never ends here; so
  // three messages go out in order.
  it('is not overtaken by the next text, whose command may take its time', async () => {
    runSlashCommand.mockReturnValue(new Promise(() => {}));
    const { onSubmit } = open(await makeRoom());
    await act(async () => {});
    for (const text of ['/home/me', '第二条', '/shrug', '第四条']) {
      type(text);
      send();
    }
    await waitFor(() => expect(onSubmit).toHaveBeenCalledTimes(3));
    expect(onSubmit.mock.calls).toEqual(
      ['/home/me', '第二条', '第四条'].map((text) => [{ text, tshow: false }]),
    );
  });

  it('runs its command once the texts before it have arrived', async () => {
    runSlashCommand.mockResolvedValue({ success: true });
    const rid = await makeRoom();
    open(rid);
    let arrive = () => {};
    // Takes a place in the room's queue and holds it until arrive() is called, as a message still
    // on its way would.
    void inTurn(context, rid, () => new Promise<void>((resolve) => (arrive = resolve)));
    await act(async () => {});
    type('/shrug');
    send();
    // Time enough for a command that did not wait its turn to show itself.
    await act(() => new Promise((resolve) => setTimeout(resolve, 200)));
    expect(runSlashCommand).not.toHaveBeenCalled();
    arrive();
    await waitFor(() => expect(runSlashCommand).toHaveBeenCalled());
  });

  it('returns when the command is refused', async () => {
    // The words of the server's refusal are what the alert has to show.
    runSlashCommand.mockRejectedValue(new Refusal({ status: 400, data: { error: '不可以' } }));
    open(await makeRoom());
    await act(async () => {});
    type('/shrug');
    send();
    await shows('/shrug');
    expect(showAlert).toHaveBeenCalledWith(expect.objectContaining({ message: '不可以' }));
  });
});

describe('a command in an encrypted room', () => {
  const secret = '/shrug 秘密';
  // Answers the question about sending in clear: button 0 declines, button 1 agrees. Before that
  // it checks that the text is back in the field and nothing has run, since agreeToClear() gives
  // the text back before it asks.
  const decide = async (agrees: boolean) => {
    await waitFor(() => expect(showAlert).toHaveBeenCalled());
    expect(field()).toHaveDisplayValue(secret);
    expect(runSlashCommand).not.toHaveBeenCalled();
    const { buttons = [] } = jest.mocked(showAlert).mock.lastCall![0];
    await act(async () => buttons[agrees ? 1 : 0]!.onPress?.());
  };

  // Declined, the text stays and nothing runs; agreed, the text is taken out again and the command
  // runs once.
  it.each([
    [false, secret, 0],
    [true, '', 1],
  ])('goes out only when the user agrees: %s', async (agrees, left, runs) => {
    runSlashCommand.mockResolvedValue({ success: true });
    open(await makeRoom(null, true));
    await act(async () => {});
    type(secret);
    send();
    await decide(agrees);
    expect(field()).toHaveDisplayValue(left);
    expect(runSlashCommand).toHaveBeenCalledTimes(runs);
  });

  it('is asked about also where that happened while the texts before it were on their way', async () => {
    const rid = await makeRoom();
    open(rid);
    let arrive = () => {};
    void inTurn(context, rid, () => new Promise<void>((resolve) => (arrive = resolve)));
    await act(async () => {});
    type(secret);
    send();
    await act(() => new Promise((resolve) => setTimeout(resolve, 200)));
    const room = await rooms.find(rid);
    // The room turns encrypted after the text has left the field. For such a case runCommand is
    // handed agree, so it can still ask when the turn comes.
    await saveBatch(database, () => [room.prepareUpdate((row) => void (row.encrypted = true))]);
    arrive();
    await decide(false);
    expect(runSlashCommand).not.toHaveBeenCalled();
  });

  // In a plain room "/shr" is run as a command; here it goes out as a message. It carries no
  // isSecret because only the stored row is encrypted, not the room prop.
  it('needs its whole name', async () => {
    const { onSubmit } = open(await makeRoom(null, true));
    await act(async () => {});
    type('/shr 秘密');
    send();
    await waitFor(() => expect(onSubmit).toHaveBeenCalledWith({ text: '/shr 秘密', tshow: false }));
    expect(runSlashCommand).not.toHaveBeenCalled();
  });
});

describe('a reply', () => {
  const message = { id: 'm1', msg: '原话', ts: new Date(), u: { _id: 'u2', username: 'second' } };
  // With Threads_enabled, withMention sends the answer into the thread of m1; without it, as in
  // the quote below, the reply names no thread.
  const inThread: Reply = { message, withMention: true };
  const quote: Reply = { message, withMention: false };

  beforeAll(() => void store.dispatch(addSettings({ Threads_enabled: true })));

  it('goes into the thread and, when ticked, to the room too', async () => {
    const { onSubmit, onReplyChange } = open(await makeRoom(), { replying: inThread });
    await act(async () => {});
    fireEvent.press(screen.getByTestId('messagebox-send-to-channel'));
    type('answer');
    send();
    expect(onSubmit).toHaveBeenCalledWith({ text: 'answer', tmid: 'm1', tshow: true });
    expect(onReplyChange).toHaveBeenCalledWith(undefined);
    type('plain');
    // The reply is still in the props, so the tick would still match it by identity. That it is
    // gone shows that finish() cleared it.
    expect(screen.getByTestId('messagebox-send-to-channel')).not.toBeChecked();
  });

  it('takes its tick along when it is given up', async () => {
    const { change } = open(await makeRoom(), { replying: inThread });
    await act(async () => {});
    fireEvent.press(screen.getByTestId('messagebox-send-to-channel'));
    change({ replying: undefined });
    // A tick is compared with its reply by identity. The copy has the same content but is another
    // object, so the old tick does not fit it.
    change({ replying: { ...inThread } });
    expect(screen.getByTestId('messagebox-send-to-channel')).not.toBeChecked();
  });

  it('is a reply again when it could not be stored', async () => {
    const { onSubmit, onReplyChange } = open(await makeRoom(), { replying: quote });
    await act(async () => {});
    onSubmit.mockRejectedValue(refused);
    type('answer');
    send();
    await shows('answer');
    // The last call counts: sending had first reported undefined, and the refusal then hands the
    // quote back.
    expect(onReplyChange).toHaveBeenLastCalledWith(quote);
  });

  it('turns from the microphone to the field as it is chosen, and leaves a recording alone as it comes back', async () => {
    store.dispatch(addSettings({ Message_AudioRecorderEnabled: true }));
    const rid = await makeRoom('half an answer');
    await saveBatch(database, () => [prepareCreate(database.get('messages'), message.id, () => {})]);
    await keepReply(context, { rid }, quote);
    const kept = await findReply(context, { rid });
    expect(kept).toMatchObject({ message: { id: message.id } });
    const chosen: Reply = { ...quote, isNew: true };
    const { change, onSubmit, onReplyChange } = open(rid, { replying: chosen });
    await shows('half an answer');
    let refuse = () => {};
    onSubmit.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(refused))));
    send();
    // Does what a parent would after onReplyChange(undefined). The recorder is then opened while
    // the submit is still pending.
    change({ replying: undefined });
    fireEvent.press(screen.getByTestId('messagebox-toggle-record'));
    await act(async () => refuse());
    // Draws the reply that the box last reported, as a parent would. Its return must not close the
    // recorder, nor may the reply read from storage below.
    change({ replying: onReplyChange.mock.lastCall![0] });
    expect(screen.getByTestId('messagebox-record-button')).toBeVisible();
    change({ replying: kept });
    expect(screen.getByTestId('messagebox-record-button')).toBeVisible();

    // A fresh copy with isNew stands for the user choosing to answer once more, and this time the
    // field takes the recorder's place.
    change({ replying: { ...chosen } });
    expect(screen.queryByTestId('messagebox-record-button')).toBeNull();
    expect(field()).toBeVisible();
  });
});

it('sends with the return key of a tablet’s keyboard', async () => {
  const { onSubmit } = open(await makeRoom());
  await act(async () => {});
  type('typed');
  // A plain return arrives as a carriage return without modifier keys.
  const event = { input: '\r', command: false, alternate: false };
  act(() => AppEventEmitter.emit('KEY_COMMAND', { event, take: jest.fn() }));
  expect(onSubmit).toHaveBeenCalledTimes(1);
  expect(field()).toHaveDisplayValue('');
});

it('puts a chosen emoji where it was being typed', async () => {
  open(await makeRoom());
  await act(async () => {});
  type('好 :hear 的');
  // Position 7 is right behind ":hear", which starts at 2. Those five characters give way to
  // ":heart: " with its space, eight long, so the cursor lands on 2 + 8 = 10. The space that stood
  // before 的 stays, hence two in a row.
  fireEvent(field(), 'selectionChange', { nativeEvent: { selection: { start: 7, end: 7 } } });
  fireEvent.press(await screen.findByTestId('mention-item-heart'));
  expect(field()).toHaveDisplayValue('好 :heart:  的');
  expect(field()).toHaveProp('selection', { start: 10, end: 10 });
  expect(screen.queryByTestId('messagebox-container')).toBeNull();
});

it('writes emojis into the text in the place of the keyboard', async () => {
  open(await makeRoom('你好'));
  await shows('你好');
  fireEvent.press(screen.getByTestId('messagebox-toggle-emoji'));
  const picker = screen.getByTestId('emoji-picker');
  // Nothing is measured in a test, so the picker is told its width by hand.
  fireEvent(picker, 'layout', { nativeEvent: { layout: { width: 390 } } });
  const grinning = await screen.findByTestId('reaction-picker-grinning');
  fireEvent.press(grinning);
  fireEvent.press(grinning);
  // Takes away one whole emoji, though 😀 is two UTF-16 units long; removing a single unit would
  // leave half a character.
  fireEvent.press(screen.getByTestId('messagebox-emoji-delete'));
  expect(field()).toHaveDisplayValue('你好😀');
  // Focus brings the real keyboard back: the emoji picker closes and the text stays as it was.
  fireEvent(field(), 'focus');
  expect(screen.queryByTestId('messagebox-keyboard-emoji')).toBeNull();
  expect(field()).toHaveDisplayValue('你好😀');
});
