/*
 * Draws two linked password inputs whose text lives in the parent. Each edit hands onChange a
 * whole new pair built from the value prop, so the parent has to pass that pair back in for the
 * typing to stay. The first field's return key moves the focus to the second, whose return key
 * calls onSubmit without testing the pair.
 */
import { type Ref, useRef } from 'react';
import { Platform, type TextInput } from 'react-native';

import i18n from '@/i18n';
import { FormTextInput } from '@/ui/FormTextInput';

const SHORTEST_PASSWORD = 6;

/** A browser would save it under what stands before it, which is no account's name. */
const FILLED_IN = Platform.OS === 'web' ? undefined : 'new-password';

type NewPassword = { password: string; confirmPassword: string };

export const NO_PASSWORD: NewPassword = { password: '', confirmPassword: '' };

/**
 * Counts characters as typed, with no trimming: "abcde" twice fails on 5 >= 6, "abcdef" twice
 * passes, and "abcdef" with "abcdeF" fails on the comparison.
 */
export const isNewPassword = ({ password, confirmPassword }: NewPassword) =>
  password.length >= SHORTEST_PASSWORD && password === confirmPassword;

type Props = {
  value: NewPassword;
  onChange: (value: NewPassword) => void;
  onSubmit: () => void;
  /**
   * Attached to the first field, so that the parent can move the focus into this pair.
   */
  inputRef: Ref<TextInput>;
};

/** A password to be chosen, and the same again, at the end of a form. */
export function NewPasswordFields({ value, onChange, onSubmit, inputRef }: Props) {
  const confirmRef = useRef<TextInput>(null);
  return (
    <>
      <FormTextInput
        inputRef={inputRef}
        label={i18n.t('Password')}
        placeholder={i18n.t('Password')}
        value={value.password}
        onChangeText={(password) => onChange({ ...value, password })}
        onSubmitEditing={() => confirmRef.current?.focus()}
        submitBehavior="submit"
        secureTextEntry
        textContentType="newPassword"
        autoComplete={FILLED_IN}
        returnKeyType="next"
        testID="register-view-password"
      />
      <FormTextInput
        inputRef={confirmRef}
        label="重复密码"
        placeholder="重复密码"
        value={value.confirmPassword}
        onChangeText={(confirmPassword) => onChange({ ...value, confirmPassword })}
        onSubmitEditing={onSubmit}
        secureTextEntry
        textContentType="newPassword"
        autoComplete={FILLED_IN}
        returnKeyType="send"
        testID="register-view-password-confirm"
      />
    </>
  );
}
