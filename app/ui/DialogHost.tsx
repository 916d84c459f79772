/*
 * Shows the first of the waiting alerts and turns whatever the user does with it into one answer.
 * Buttons, submitted text, the back key and a press beside the box all end in `answer`, which
 * takes the request off the list and then calls the chosen button's handler. The shortened list
 * makes `DialogHost` draw the next request, if there is one. Each request gets an `Alert` of its
 * own, whose state lasts as long as that request is shown.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { dismissAlert, useAlerts } from '@/platform/alert';
import type { AlertButton, AlertRequest } from '@/platform/alert.types';
import { useColors } from '@/theme';

import { Dialog, DialogInput, FirstFocus } from './Dialog';
import { sharedStyles } from './sharedStyles';
import { Touchable } from './Touchable';
import { useFreshPresses } from './useFreshPresses';

/**
 * Stands in where a request brings no buttons. It has no handler, so pressing it just closes the
 * dialog.
 */
const OK: AlertButton = { text: 'OK' };

/** Draws the dialogs that code anywhere asks for, one at a time. */
export function DialogHost() {
  const [request] = useAlerts();
  // The key gives each request fresh state. Without it the next dialog would inherit `isAnswered`
  // as true and could not be closed, and a prompt would open with the text of the last one.
  return request ? <Alert key={request.id} {...request} /> : null;
}

/** What Enter presses: the confirming button, unless it destroys something. */
const findDefault = (buttons: AlertButton[]) =>
  [...buttons].reverse().find(({ style }) => style !== 'cancel') ?? buttons[0];

function Alert({ id, title, message, buttons: given, cancelable, input }: AlertRequest) {
  const colors = useColors();
  const [text, setText] = useState(input?.value ?? '');
  // A ref, not state, because it must count at once: a second press can come before React draws
  // again.
  const isAnswered = useRef(false);
  const defaultRef = useRef<View>(null);
  useFreshPresses();

  const buttons = given.length ? given : [OK];
  const cancel = buttons.find(({ style }) => style === 'cancel');
  // For Cancel, Delete, Archive this is Archive, the last that doesn't cancel; if all of them
  // cancel, it is the first. `findDefault` reverses a copy, as `reverse` works in place and would
  // turn round the request's own array.
  const confirm = findDefault(buttons);
  // With Cancel and a destructive Delete, `confirm` is Delete but the focus goes to Cancel, so
  // that Enter destroys nothing. Where Delete stands alone it gets the focus after all.
  const focused = confirm?.style === 'destructive' ? (cancel ?? confirm) : confirm;

  const answer = (button?: AlertButton) => {
    if (isAnswered.current) return;
    isAnswered.current = true;
    // Goes before the handler, so the request is already off the list if the handler asks for
    // another alert or throws.
    dismissAlert(id);
    // A handler gets the text only from a prompt, as an empty string if nothing was typed; without
    // `input` it gets undefined.
    button?.onPress?.(input && text);
  };

  // Refusing is always possible where the dialog offers it; closing without an answer only where allowed.
  const dismiss = () => {
    // With a cancelling button this counts as pressing it, handler included. With `cancelable`
    // alone the dialog closes and no handler runs. With neither, nothing happens and the dialog
    // stays.
    if (cancel || cancelable) answer(cancel);
  };

  // The focus ref goes to a button only where there is no input: `DialogInput` claims the focus
  // for its field, and two claims would compete.
  return (
    <Dialog
      label={title || message || ''}
      role="alert"
      onClose={dismiss}
      closesBeside={cancelable}
      style={styles.box}
      testID="dialog"
    >
      <FirstFocus part={defaultRef} />
      <ScrollView style={styles.body} contentContainerStyle={styles.bodyContent}>
        {title ? (
          <Text style={[sharedStyles.textSemibold, styles.title, { color: colors.titleText }]}>{title}</Text>
        ) : null}
        {message ? (
          <Text style={[sharedStyles.textRegular, styles.message, { color: colors.bodyText }]}>
            {message}
          </Text>
        ) : null}
      </ScrollView>
      {input ? (
        <View style={styles.input}>
          <DialogInput
            value={text}
            onChangeText={setText}
            onSubmitEditing={() => answer(confirm)}
            secureTextEntry={input.secure}
            placeholder={input.placeholder}
            testID="dialog-input"
          />
        </View>
      ) : null}
      <View style={styles.buttons}>
        {buttons.map((button, index) => (
          <Touchable
            key={index}
            ref={button === focused && !input ? defaultRef : undefined}
            onPress={() => answer(button)}
            pressedStyle={{ backgroundColor: colors.bannerBackground }}
            style={[
              styles.button,
              buttons.length === 2 ? styles.half : styles.whole,
              { borderColor: colors.separatorColor },
            ]}
          >
            <Text
              style={[
                button.style === 'cancel' ? sharedStyles.textRegular : sharedStyles.textSemibold,
                styles.label,
                { color: labelColor(button, colors) },
              ]}
            >
              {button.text}
            </Text>
          </Touchable>
        ))}
      </View>
    </Dialog>
  );
}

function labelColor({ style }: AlertButton, colors: ReturnType<typeof useColors>) {
  if (style === 'destructive') return colors.dangerColor;
  return style === 'cancel' ? colors.bodyText : colors.actionTintColor;
}

/**
 * The field's margin of -14 eats into the 22 below the text and leaves 8, the same as the gap
 * between title and message. The buttons' negative start margin pushes the line at the start of
 * each row out of the box, which clips it, so lines remain only between neighbours.
 */
const styles = StyleSheet.create({
  box: { maxWidth: 320, overflow: 'hidden' },
  body: { flexGrow: 0, flexShrink: 1 },
  bodyContent: { paddingHorizontal: 20, paddingVertical: 22, gap: 8 },
  title: { fontSize: 17, lineHeight: 24, textAlign: 'center' },
  message: { fontSize: 14, lineHeight: 21, textAlign: 'center' },
  input: { marginTop: -14, paddingHorizontal: 20, paddingBottom: 20 },
  // Two labels that are short enough share a line, others stand one under the other.
  buttons: { flexDirection: 'row', flexWrap: 'wrap', marginStart: -StyleSheet.hairlineWidth },
  button: {
    flexGrow: 1,
    maxWidth: '100%',
    minHeight: 48,
    paddingVertical: 12,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderStartWidth: StyleSheet.hairlineWidth,
    outlineOffset: -3,
  },
  half: { minWidth: '50%' },
  whole: { minWidth: '100%' },
  label: { fontSize: 16, textAlign: 'center' },
});
