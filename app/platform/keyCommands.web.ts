import { isComposingKey } from './isComposingKey';
import type { KeyCommands, KeyPress } from './keyCommands.types';

const SIGNS: Record<string, string> = {
  BracketLeft: '[',
  BracketRight: ']',
  Semicolon: ';',
  Backquote: '`',
  ArrowUp: 'ArrowUp',
  ArrowDown: 'ArrowDown',
};

/** By the key's place: what it types changes with Alt and with a Chinese input method. */
function inputOf({ code }: KeyboardEvent): string | undefined {
  return /^(?:Key|Digit)(.)$/.exec(code)?.[1]?.toLowerCase() ?? SIGNS[code];
}

function toPress(event: KeyboardEvent): KeyPress | undefined {
  const input = inputOf(event);
  const command = event.ctrlKey || event.metaKey;
  // Without a modifier a key belongs to the page, as does what some keyboards type with their third level.
  if (!input || !(command || event.altKey) || event.shiftKey || event.getModifierState('AltGraph')) return;
  return { input, command, alternate: event.altKey };
}

export const keyCommands: KeyCommands = {
  listen(commands, onPress) {
    const onKeyDown = (event: KeyboardEvent) => {
      // Input methods have commands of their own, such as Ctrl with a candidate's number.
      const isForOthers = event.defaultPrevented || isComposingKey(event);
      const press = isForOthers ? undefined : toPress(event);
      const isCommand = commands.some(
        ({ input, command, alternate }) =>
          input === press?.input && command === press.command && alternate === press.alternate,
      );
      // The browser keeps what the app has no use for just now, such as its own search.
      if (press && isCommand && onPress(press)) event.preventDefault();
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  },
};
