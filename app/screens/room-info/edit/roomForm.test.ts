/*
 * Plays the functions of the form through the life of a room: the user edits, others change the
 * room, and a save goes through. The helper keeps the stored room and the edits side by side, as a
 * form would, and the tests read back what is shown and which settings would be sent.
 */
import {
  changedSettings,
  editField,
  type Edits,
  keepSaved,
  KEPT_CODE,
  readRoom,
  type RoomForm,
  showForm,
} from './roomForm';

type Room = Parameters<typeof readRoom>[0];

/** One form over a room that others change too. */
function openForm(first: Room, title = '早班') {
  let stored = readRoom(first, title);
  let edits: Edits = {};
  return {
    edit<F extends keyof RoomForm>(field: F, value: RoomForm[F]) {
      edits = editField(edits, stored, field, value);
    },
    receive(room: Room, title = '早班') {
      // News is laid over the first room, not over the news before it, so a field left out returns
      // to its first value.
      stored = readRoom({ ...first, ...room }, title);
    },
    save() {
      edits = keepSaved(edits, stored);
    },
    get shown() {
      return showForm(stored, edits);
    },
    get settings() {
      return changedSettings(edits);
    },
  };
}

it('sends what the user changed, and nothing of what others changed meanwhile', () => {
  const form = openForm({ t: 'c', topic: 'old', announcement: 'old' });
  form.edit('topic', 'mine');
  form.receive({ topic: 'theirs', announcement: 'theirs', ro: true }, '晚班');
  expect(form.shown).toMatchObject({ topic: 'mine', announcement: 'theirs', ro: true, name: '晚班' });
  expect(form.settings).toEqual({ roomTopic: 'mine' });
});

it('counts what was undone as unchanged, without taking the text away', () => {
  const form = openForm({ t: 'p', topic: 'old', sysMes: ['uj'] });
  form.edit('topic', 'older');
  form.edit('hiddenTypes', []);
  form.receive({ topic: 'theirs' });
  // This edit began from 'old', before 'theirs' arrived. Typing 'old' again makes both ends equal,
  // so there is nothing to send, yet the typed text still covers the stored one.
  form.edit('topic', 'old');
  // Lists are compared by content, so a new array with the same entries counts as undone.
  form.edit('hiddenTypes', ['uj']);
  expect(form.shown.topic).toBe('old');
  expect(form.settings).toEqual({});
});

it('shows what was saved until the room tells of it, and later changes from then on', () => {
  const form = openForm({ t: 'c', topic: 'old' });
  form.edit('topic', ' mine ');
  form.save();
  expect(form.shown.topic).toBe(' mine ');
  expect(form.settings).toEqual({});
  // The edit was saved over 'old'. The stored topic now differs from that, so the edit gives way
  // to it.
  form.receive({ topic: 'mine' });
  expect(form.shown.topic).toBe('mine');
  form.receive({ topic: 'theirs' });
  // A later save of something else brings nothing back.
  form.edit('name', '夜班');
  // The topic's edit is no change any more, so this save leaves it as saved over 'old'. Were it
  // renewed over 'theirs', 'mine' would show again.
  form.save();
  expect(form.shown).toMatchObject({ topic: 'theirs', name: '夜班' });
});

it('keeps a join code that was not touched, and takes one away that was cleared', () => {
  const form = openForm({ t: 'p', joinCodeRequired: true });
  expect(form.shown.joinCode).toBe(KEPT_CODE);
  expect(form.settings).toEqual({});
  form.edit('joinCode', '');
  form.edit('isPrivate', false);
  expect(form.settings).toEqual({ joinCode: '', roomType: 'c' });
});
