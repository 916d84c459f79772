import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { AppState, type TextInput } from 'react-native';

import { device } from '@/platform/device';
import { useTheme } from '@/theme';

import type { ComposerInputComponent, Written } from './ComposerInput.types';
import { ComposerTextInput } from './ComposerTextInput';
import { findLateKey } from './lateKey';

// A hardware keyboard is common here, and tells its return key only so.
const returnKeySends = device.isAndroid && device.isTablet;

/** Longer than a written text is on its way to the field, shorter than anybody needs to type what was there again. */
const ON_ITS_WAY = 300;

type Drawn = { text: string; stands: boolean; selection?: { start: number; end: number } };
type Order = {
  replaced: string;
  written: Written;
  /** Unknown until it is drawn. */
  arrivesBy?: number;
};

const findLate = ({ replaced, written, arrivesBy }: Order, next: string) =>
  findLateKey(replaced, written, next) ?? (arrivesBy ? undefined : written);

export const ComposerInput: ComposerInputComponent = ({ ref, onChangeText, onTurnTo, onSend, testID }) => {
  const field = useRef<TextInput>(null);
  const text = useRef('');
  const cursor = useRef(0);
  const [drawn, setDrawn] = useState<Drawn>({ text: '', stands: false });
  const order = useRef<Order>(undefined);
  const isOnItsWay = ({ timeStamp }: { timeStamp: number }) =>
    order.current && timeStamp < (order.current.arrivesBy ?? Infinity);
  useLayoutEffect(() => {
    if (order.current) order.current.arrivesBy = performance.now() + ON_ITS_WAY;
  }, [drawn]);

  const write = (written: Written, replaced: string, moves: boolean) => {
    order.current = { replaced, written, arrivesBy: undefined };
    text.current = written.text;
    cursor.current = written.cursor;
    const selection = moves ? { start: written.cursor, end: written.cursor } : undefined;
    setDrawn({ text: written.text, stands: true, selection });
  };

  // Where its look changes, the field takes the drawn text again: it must be the one that stands there.
  const { theme } = useTheme();
  const [drawnTheme, setDrawnTheme] = useState(theme);
  const drawCurrent = () =>
    setDrawn((latest) => (latest.text === text.current ? latest : { ...latest, text: text.current }));
  if (drawnTheme !== theme) {
    setDrawnTheme(theme);
    drawCurrent();
  }
  // Only outside the app is the size of all text changed, and the field follows before the app knows.
  useEffect(() => {
    const subscription = AppState.addEventListener('change', drawCurrent);
    return () => subscription.remove();
  }, []);

  useImperativeHandle(ref, () => ({
    read: () => text.current,
    readWritten: () => ({ text: text.current, cursor: cursor.current }),
    change(update) {
      const changed = update(text.current, cursor.current);
      const next = typeof changed === 'string' ? { text: changed, cursor: changed.length } : changed;
      if (next.text === text.current) return;
      // The field never sees what is written over before it is drawn.
      const isUnseen = order.current && !order.current.arrivesBy;
      write(next, isUnseen ? order.current!.replaced : text.current, next === changed);
      onChangeText(next.text, false);
    },
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
    isFocused: () => Boolean(field.current?.isFocused()),
  }));

  return (
    <ComposerTextInput
      ref={field}
      testID={testID}
      // A written text is pushed into the field once; from the next key on the field is on its own again.
      value={drawn.stands ? drawn.text : undefined}
      defaultValue={drawn.text}
      onFocus={onTurnTo}
      onChange={(event) => {
        const next = event.nativeEvent.text;
        const late = isOnItsWay(event) && findLate(order.current!, next);
        if (late) write(late, next, true);
        else {
          order.current = undefined;
          text.current = next;
          // Several keys may come before the field is drawn again.
          setDrawn((latest) => (latest.stands ? { text: latest.text, stands: false } : latest));
        }
        onChangeText(text.current, true);
      }}
      selection={drawn.selection}
      onSelectionChange={(event) => {
        if (isOnItsWay(event)) return;
        const { start, end } = event.nativeEvent.selection;
        cursor.current = Math.max(start, end);
        // From here on the user moves it.
        setDrawn((latest) => (latest.selection ? { ...latest, selection: undefined } : latest));
      }}
      {...(returnKeySends && {
        returnKeyType: 'send',
        submitBehavior: 'submit',
        onSubmitEditing: onSend,
      })}
    />
  );
};
