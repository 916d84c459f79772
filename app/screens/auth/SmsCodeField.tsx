/*
 * Joins the code's text field with a control that is either a button to ask for the code or a
 * countdown until the next one. The text belongs to the caller, while the request and the seconds
 * belong to useSmsCode. The caller's mobile, isTried, onSent and the like pass through to that
 * hook untouched.
 */
import type { Ref } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { FormTextInput, type FormTextInputProps } from '@/ui/FormTextInput';
import { growWithText } from '@/ui/growWithText';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { useSmsCode } from './useSmsCode';

/**
 * Built on the hook's own parameter, so an option added there is accepted here and reaches it
 * through the rest object without a change to this component.
 */
type Props = Parameters<typeof useSmsCode>[0] &
  Pick<FormTextInputProps, 'iconLeft'> & {
    value: string;
    onChangeText: (code: string) => void;
    onSubmitEditing: () => void;
    inputRef?: Ref<TextInput>;
  };

/** The field for a code sent by text message, with the control that asks for it. */
export function SmsCodeField({
  value,
  onChangeText,
  onSubmitEditing,
  inputRef,
  iconLeft,
  ...request
}: Props) {
  const colors = useColors();
  // Undefined means that a code can be asked for. 0 is still a count and is shown as such, so the
  // check below must not be for truthiness, or the button would be back a second early.
  const { secondsLeft, send } = useSmsCode(request);
  const text = [sharedStyles.textMedium, styles.text];

  return (
    <View style={styles.row}>
      <View style={styles.field}>
        <FormTextInput
          inputRef={inputRef}
          label={i18n.t('Verify_code')}
          placeholder={i18n.t('Verify_code')}
          iconLeft={iconLeft}
          value={value}
          onChangeText={onChangeText}
          onSubmitEditing={onSubmitEditing}
          submitBehavior="submit"
          keyboardType="number-pad"
          textContentType="oneTimeCode"
          autoComplete="one-time-code"
          returnKeyType="next"
          testID="mobile-verify-code"
        />
      </View>
      {secondsLeft === undefined ? (
        <Touchable onPress={send} hitSlop={2} style={[styles.box, styles.button]} testID="mobile-verify-send">
          <Text style={[text, styles.label]}>{i18n.t('Tap_to_send')}</Text>
        </Touchable>
      ) : (
        <View style={[styles.box, styles.counter, { borderColor: colors.separatorColor }]}>
          <Text style={[text, styles.seconds, { color: colors.auxiliaryText }]}>{`${secondsLeft}秒`}</Text>
        </View>
      )}
    </View>
  );
}

/**
 * With a basis of 180, field and control need at least 180 + 8 + 90 = 278 side by side; a basis
 * grown beyond the room there is makes the control wrap. Button and counter share box, so the
 * field keeps its place when they change, and digits of equal width keep the count from jittering.
 */
const styles = StyleSheet.create({
  // Large text has the control below the field, which would be too narrow for a code.
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-end',
    justifyContent: 'flex-end',
    rowGap: 8,
  },
  field: { flexGrow: 1, flexShrink: 1, flexBasis: growWithText(180) },
  box: {
    minWidth: 90,
    minHeight: 40,
    paddingHorizontal: 8,
    marginStart: 8,
    borderRadius: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // Grey in every theme, and its text dark.
  button: { backgroundColor: '#d8d8d8' },
  label: { color: '#2f343d' },
  counter: { borderWidth: StyleSheet.hairlineWidth },
  text: { fontSize: 14 },
  seconds: { fontVariant: ['tabular-nums'] },
});
