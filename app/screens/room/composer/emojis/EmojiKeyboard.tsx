/*
 * Shows the emoji picker at the height it is given, with a delete key laid over its lower end.
 * Both write through `input`: its `change` hands over the text and the cursor, and `insert` or
 * `deleteLast` answers the new pair. Nothing of the text is held here, so each press works on what
 * the field has at that moment.
 */
import { type RefObject, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import { findEmoji } from '@/screens/message/emoji';
import { store } from '@/store';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';
import { useFocusReturn } from '@/ui/useFocusReturn';

import { EmojiPicker } from '../../EmojiPicker';
import type { ComposerInputHandle } from '../ComposerInput.types';
import { keepFocus } from '../keepFocus';
import { deleteLast, insert } from './edit';

/**
 * The picker gets these as its end space: with a bottom inset of 34 that is 44 + 2 * 8 + 34 = 94,
 * the strip that the key and its margins cover.
 */
const KEY_HEIGHT = 44;
const KEY_MARGIN = 8;
/** Between two signs while the key is held. */
const REPEAT_TIME = 100;

/**
 * Custom emojis are looked up as own keys alone: a name such as `constructor`, which every object
 * inherits, would pass for one with `in`.
 */
const isEmoji = (name: string) =>
  Object.hasOwn(store.getState().customEmojis, name) || findEmoji(name) !== undefined;

type Props = { input: RefObject<ComposerInputHandle | null>; height: number };

/** Emojis in the place of the keyboard. They are written where the cursor stands. */
export function EmojiKeyboard({ input, height }: Props) {
  const { borderColor, focusedBackground } = useColors();
  const { bottom } = useSafeAreaInsets();
  useFocusReturn();
  return (
    <View
      {...keepFocus}
      style={[styles.keyboard, { height, borderColor, backgroundColor: focusedBackground }]}
      testID="messagebox-keyboard-emoji"
    >
      <EmojiPicker
        endSpace={KEY_HEIGHT + 2 * KEY_MARGIN + bottom}
        onEmojiSelected={(emoji) => input.current?.change((text, cursor) => insert({ text, cursor }, emoji))}
      />
      <DeleteKey
        bottom={KEY_MARGIN + bottom}
        onDelete={() => input.current?.change((text, cursor) => deleteLast({ text, cursor }, isEmoji))}
      />
    </View>
  );
}

/** Goes on deleting while it is held. */
function DeleteKey({ bottom, onDelete }: { bottom: number; onDelete: () => void }) {
  const { chatComponentBackground, borderColor, auxiliaryTintColor } = useColors();
  // A ref, so that a `stop` from any render finds the interval that is running now. Without one,
  // clearing does nothing.
  const timer = useRef<ReturnType<typeof setInterval>>(undefined);
  const stop = () => clearInterval(timer.current);
  // Leaving while the key is held may bring no `onPressOut`, and the interval would go on
  // deleting.
  useEffect(() => stop, []);
  return (
    <Touchable
      onPress={onDelete}
      onLongPress={() => {
        // The interval keeps the `onDelete` of the render in which the hold began. That stays
        // right, since it reads `input.current` anew at each call.
        timer.current = setInterval(onDelete, REPEAT_TIME);
      }}
      onPressOut={stop}
      accessibilityLabel={i18n.t('Delete')}
      style={[styles.key, { bottom, borderColor, backgroundColor: chatComponentBackground }]}
      testID="messagebox-emoji-delete"
    >
      <CustomIcon name="backspace" size={24} color={auxiliaryTintColor} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  keyboard: { flexShrink: 1, borderTopWidth: StyleSheet.hairlineWidth },
  key: {
    position: 'absolute',
    end: KEY_MARGIN,
    width: 56,
    height: KEY_HEIGHT,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
