import type { Foreign, Phone } from './phone';
import type { View } from './screen';
import { createWindows } from './windows';

type Selection = { start: number; end: number };

type Field = {
  text: string;
  selection: Selection;
  /** Grows with each key. What the script orders with an older number comes too late. */
  count: number;
  /** The text that the script has last drawn, and its look. Only where either changes does the field take it again. */
  drawn: string;
};

/** What the native side takes until it has drawn what the script handed over. Keys are pressed meanwhile. */
const FRAME = 16;
const LOOK = ['color', 'fontFamily', 'fontSize', 'fontWeight', 'lineHeight', 'textAlign'];

const isField = ({ name }: View) => /TextInput/.test(name);

/**
 * The native text fields. They hold their texts themselves: what the script draws or orders is taken only where it knows of the
 * last key, and iOS tells of no cursor that the script has moved.
 */
export function createTextFields(
  phone: Phone,
  views: () => View[],
  event: (view: View, type: string, body?: object) => void,
) {
  const isAndroid = phone.platform === 'android';
  const fields = new Map<number, Field>();
  const windows = createWindows(phone);
  let focused: number | undefined;
  let typedInto: number | undefined;

  /** When the native side is done with what it was given. It would not wait for the script, with which it shares a thread here. */
  const due: number[] = [];
  const later = (act: () => void) => {
    due.push(performance.now() + FRAME);
    setTimeout(() => {
      due.shift();
      if (!phone.isClosed) act();
    }, FRAME);
  };
  const isKnown = ({ count }: Field, known: number) => (isAndroid ? known >= count : known === count);

  /** The script's own change. Without a place for it, the cursor stays as far from the end as it was. */
  function replace(view: View, field: Field, text: string, selection?: Selection) {
    const before = field.selection;
    const place = Math.max(0, text.length - (field.text.length - before.end));
    field.text = text;
    field.selection = selection ?? { start: place, end: place };
    const isMoved = before.start !== field.selection.start || before.end !== field.selection.end;
    if (isAndroid && isMoved && focused === view.tag)
      event(view, 'topSelectionChange', { selection: field.selection });
  }

  function focus(view: View) {
    if (focused === view.tag) return;
    focused = view.tag;
    event(view, 'topFocus', { eventCount: fields.get(view.tag)?.count });
  }

  function change(view: View, text: string, cursor: number) {
    const field = fields.get(view.tag)!;
    field.text = text;
    field.selection = { start: cursor, end: cursor };
    field.count += isAndroid ? 2 : 1;
    const timeStamp = Math.min(performance.now(), due[0] ?? Infinity);
    event(view, 'topChange', { text, eventCount: field.count, timeStamp });
    event(view, 'topSelectionChange', { selection: field.selection, timeStamp });
  }

  function press(view: View) {
    typedInto = view.tag;
    focus(view);
  }

  return {
    /** Whether the keyboard is up, and for which field. */
    hasKeyboard: (view: View) => typedInto === view.tag,
    read: (view: View) => fields.get(view.tag)!.text,

    /** The script has drawn the screen anew. */
    draw() {
      const all = views();
      for (const view of all.filter(isField)) {
        const { text, mostRecentEventCount: known = 0 } = view.props;
        const drawn = text ? JSON.stringify([text, ...LOOK.map((name) => view.props[name])]) : '';
        const field = fields.get(view.tag);
        if (!field) {
          const selection = { start: text?.length ?? 0, end: text?.length ?? 0 };
          fields.set(view.tag, { text: text ?? '', selection, count: known, drawn });
        } else if (field.drawn !== drawn && !(isAndroid && known < field.count)) {
          field.drawn = drawn;
          later(() => isKnown(field, known) && replace(view, field, text ?? ''));
        }
      }
      if (isAndroid) windows.draw(all);
    },

    /** The system changes the size of all text: each field takes what the script drew last. */
    resizeText() {
      for (const view of views().filter(isField)) {
        const { text, mostRecentEventCount: known = 0 } = view.props;
        const field = fields.get(view.tag)!;
        if (text && isKnown(field, known)) replace(view, field, text);
      }
    },

    order(view: View, command: string, [known, text, start, end]: Foreign[] = []) {
      later(() => {
        const field = fields.get(view.tag);
        if (command === 'focus') {
          focus(view);
          const drawn = views().find(({ tag }) => tag === view.tag);
          if (!isAndroid || (drawn && windows.hasFocus(drawn))) typedInto = view.tag;
        } else if (command === 'blur') {
          focused = typedInto = undefined;
          event(view, 'topBlur');
        } else if (command === 'setTextAndSelection' && field && isKnown(field, known)) {
          replace(view, field, text ?? field.text, start < 0 ? undefined : { start, end });
        }
      });
    },

    /** Types a text in place of what stands there. */
    type(view: View, text: string) {
      press(view);
      change(view, text, text.length);
    },

    /** Presses keys where the cursor is. */
    add(view: View, keys: string) {
      press(view);
      for (const key of keys) {
        const { text, selection } = fields.get(view.tag)!;
        change(view, text.slice(0, selection.start) + key + text.slice(selection.end), selection.start + 1);
      }
    },
  };
}
