import i18n, { type TextKey } from '@/i18n';
import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';
import { keyCommands } from '@/platform/keyCommands';
import type { KeyCommand, KeyPress } from '@/platform/keyCommands.types';

const DIGITS = [...'123456789'];
const TAB = '\t';
const RETURN = '\r';
const ARROWS = ['ArrowUp', 'ArrowDown'];

type Modifiers = ('command' | 'alternate')[];

const withModifiers = (input: string, modifiers: Modifiers): KeyPress => ({
  input,
  command: modifiers.includes('command'),
  alternate: modifiers.includes('alternate'),
});

const titled = (input: string, modifiers: Modifiers, title: TextKey): KeyCommand => ({
  ...withModifiers(input, modifiers),
  title: i18n.t(title),
});

/** "1...9" and "↑ ↓" are no keys: they stand for several in the system's list of commands. */
const createTable = (): KeyCommand[] => [
  titled(TAB, [], 'Type_message'),
  titled(RETURN, [], 'Send'),
  titled('p', ['command'], 'Preferences'),
  titled('f', ['command', 'alternate'], 'Room_search'),
  titled('1...9', ['command'], 'Room_selection'),
  titled(']', ['command'], 'Next_room'),
  titled('[', ['command'], 'Previous_room'),
  titled('n', ['command'], 'New_room'),
  titled('i', ['command'], 'Room_actions'),
  titled('u', ['command'], 'Upload_room'),
  titled('f', ['command'], 'Search_messages'),
  titled('↑ ↓', ['alternate'], 'Scroll_messages'),
  ...ARROWS.map((input) => withModifiers(input, ['alternate'])),
  titled(';', ['command'], 'Reply_latest'),
  titled('`', ['command', 'alternate'], 'Server_selection'),
  titled('1...9', ['command', 'alternate'], 'Server_selection_numbers'),
  titled('n', ['command', 'alternate'], 'Add_server'),
  ...DIGITS.map((input) => withModifiers(input, ['command'])),
  ...DIGITS.map((input) => withModifiers(input, ['command', 'alternate'])),
];

let table: KeyCommand[] | undefined;

/** How many layers lie over the app. */
let layers = 0;

/** Has no command change what lies below a dialog or menu, until the answer is called. */
export function holdKeyCommands(): () => void {
  layers++;
  return () => void layers--;
}

/** Tells the app's commands from a hardware keyboard as "KEY_COMMAND", until the answer is called. */
export function setKeyCommands(): () => void {
  table ??= createTable();
  return keyCommands.listen(table, (event) => {
    if (layers) return false;
    let isTaken = false;
    AppEventEmitter.emit('KEY_COMMAND', { event, take: () => void (isTaken = true) });
    return isTaken;
  });
}

/** Hears the commands until the answer is called. `obey` answers whether it acted; other keys stay the system's. */
export function onKeyCommand(obey: (press: KeyPress) => boolean): () => void {
  const listener = ({ event, take }: AppEvents['KEY_COMMAND']) => {
    if (obey(event)) take();
  };
  AppEventEmitter.on('KEY_COMMAND', listener);
  return () => AppEventEmitter.off('KEY_COMMAND', listener);
}

/** Recognises one of these keys with exactly these modifiers. */
const commandHandle =
  (keys: string[], ...modifiers: Modifiers) =>
  ({ input, command, alternate }: KeyPress): boolean =>
    keys.includes(input) &&
    command === modifiers.includes('command') &&
    alternate === modifiers.includes('alternate');

export const handleCommandTyping = commandHandle([TAB]);
export const handleCommandSubmit = commandHandle([RETURN]);
export const handleCommandShowUpload = commandHandle(['u'], 'command');
export const handleCommandScroll = commandHandle(ARROWS, 'alternate');
export const handleCommandRoomActions = commandHandle(['i'], 'command');
export const handleCommandSearchMessages = commandHandle(['f'], 'command');
export const handleCommandReplyLatest = commandHandle([';'], 'command');
export const handleCommandShowPreferences = commandHandle(['p'], 'command');
export const handleCommandSearching = commandHandle(['f'], 'command', 'alternate');
export const handleCommandSelectRoom = commandHandle(DIGITS, 'command');
export const handleCommandPreviousRoom = commandHandle(['['], 'command');
export const handleCommandNextRoom = commandHandle([']'], 'command');
export const handleCommandShowNewMessage = commandHandle(['n'], 'command');
export const handleCommandAddNewServer = commandHandle(['n'], 'command', 'alternate');
