import { type ReactNode, type RefObject, useContext, useEffect, useRef } from 'react';
import {
  type GestureResponderHandlers,
  KeyboardAvoidingView,
  type Role,
  type StyleProp,
  StyleSheet,
  type TextInput,
  View,
  type ViewStyle,
} from 'react-native';

import i18n from '@/i18n';
import { isExtension } from '@/platform/extensionWindow';
import { useColors } from '@/theme';

import { Button } from './Button';
import { FormTextInput, type FormTextInputProps } from './FormTextInput';
import { FadeInView, Overlay, Shown } from './overlay';

const BACKDROP_OPACITY = 0.4;

type Props = {
  children: ReactNode;
  /** Names the dialog to those who can't see it. */
  label: string;
  role?: Role;
  /** Asked for by the back key, by Escape and by a press beside the box. */
  onClose?: () => void;
  /** False where a stray press must not cost the user what they are doing. */
  closesBeside?: boolean;
  backdropOpacity?: number;
  /** Of gestures that begin anywhere in the window. */
  panHandlers?: GestureResponderHandlers;
  /** Of the box, which is as wide as the window lets it be unless this says otherwise. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** The frame of every dialog: a box in the middle of the dimmed window, clear of the keyboard, up while it is drawn. */
export function Dialog({
  children,
  label,
  role = 'dialog',
  onClose,
  closesBeside = true,
  backdropOpacity = BACKDROP_OPACITY,
  panHandlers,
  style,
  testID,
}: Props) {
  const { backdropColor, focusedBackground, borderColor } = useColors();
  return (
    <Overlay label={label} onBack={onClose}>
      <FadeInView style={styles.layer} {...panHandlers}>
        <View
          onStartShouldSetResponder={() => closesBeside}
          onResponderRelease={(event) => {
            // A browser would also click what lies there once the dialog has gone.
            event.preventDefault();
            onClose?.();
          }}
          style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor, opacity: backdropOpacity }]}
          testID={testID && `${testID}-backdrop`}
        />
        {/* An extension ends above the keyboard, and would take that for as high as the window. */}
        <KeyboardAvoidingView behavior="padding" enabled={!isExtension} style={styles.centre}>
          <View
            role={role}
            aria-label={label}
            onAccessibilityEscape={onClose}
            // The first thing that can hold the focus gets it: no button looks chosen.
            tabIndex={-1}
            style={[styles.box, { backgroundColor: focusedBackground, borderColor }, style]}
            testID={testID}
          >
            {children}
          </View>
        </KeyboardAvoidingView>
      </FadeInView>
    </Overlay>
  );
}

type FocusProps = { part: RefObject<{ focus(): void } | null> };

/** Inside a dialog, gives the focus to a part of it when it opens. */
export function FirstFocus({ part }: FocusProps) {
  const isShown = useContext(Shown);
  useEffect(() => {
    if (!isShown) return;
    // After the overlay has noted where the focus was, to give it back.
    const frame = requestAnimationFrame(() => part.current?.focus());
    return () => cancelAnimationFrame(frame);
  }, [part, isShown]);
  return null;
}

/** The text field of a dialog, ready to be typed into. */
export function DialogInput(props: Omit<FormTextInputProps, 'inputRef'>) {
  const input = useRef<TextInput>(null);
  return (
    <>
      <FormTextInput {...props} submitBehavior="submit" inputRef={input} />
      <FirstFocus part={input} />
    </>
  );
}

type ButtonsProps = {
  confirmText: string;
  onConfirm: () => void;
  onCancel: () => void;
  isBusy?: boolean;
  confirmTestID?: string;
  cancelTestID?: string;
};

/** The last row of a dialog that asks for something. */
export function DialogButtons({
  confirmText,
  onConfirm,
  onCancel,
  isBusy,
  confirmTestID,
  cancelTestID,
}: ButtonsProps) {
  const { chatComponentBackground } = useColors();
  return (
    <View style={styles.buttons}>
      <Button
        title={i18n.t('Cancel')}
        type="secondary"
        backgroundColor={chatComponentBackground}
        onPress={onCancel}
        style={styles.button}
        testID={cancelTestID}
      />
      <Button
        title={confirmText}
        onPress={onConfirm}
        loading={isBusy}
        style={styles.button}
        testID={confirmTestID}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1 },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16, pointerEvents: 'box-none' },
  box: {
    width: '100%',
    maxHeight: '100%',
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 20 },
  button: { flex: 1, minWidth: 96, marginBottom: 0 },
});
