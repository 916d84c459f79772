/*
 * Hands the typed password to the store as an action and hears of the outcome in two ways. The
 * flag encryption.enabled closes the screen, while the event PASSWORD_TRIED just ends the waiting.
 * After a try that opened nothing, the screen therefore stays, with the text still in the field,
 * and can send again.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { events, logEvent } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { useAppDispatch, useAppSelector } from '@/store';
import { encryptionDecodeKey } from '@/store/actions/encryption';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';
import { sharedStyles } from '@/ui/sharedStyles';

/** Asks for the password that opens the user's keys on a device that has none yet. It closes when they are open. */
export function E2EEnterYourPasswordView({ navigation }: ScreenProps<'E2EEnterYourPasswordView'>) {
  const { bodyText } = useColors();
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector((state) => state.encryption.enabled);
  const [password, setPassword] = useState('');
  const [isTrying, setTrying] = useState(false);

  useEffect(() => {
    // Kept in a constant because off has to get the very function that on got.
    const end = () => setTrying(false);
    AppEventEmitter.on('PASSWORD_TRIED', end);
    return () => AppEventEmitter.off('PASSWORD_TRIED', end);
  }, []);

  // Runs after the first drawing as well: where the keys are open already, the screen closes at
  // once.
  useEffect(() => {
    if (isOpen) navigation.pop();
  }, [isOpen, navigation]);

  const submit = () => {
    // The send key of the keyboard comes here too, past the disabled and loading states of the
    // button, so both conditions are checked again.
    if (!password || isTrying) return;
    // Set before the dispatch: should the event arrive while the action is still being handled,
    // its false comes last and wins. The other way round the button would stay busy.
    setTrying(true);
    logEvent(events.E2E_ENTER_PW_SUBMIT);
    dispatch(encryptionDecodeKey(password));
  };

  const body = [sharedStyles.textRegular, styles.body, { color: bodyText }];
  return (
    <FormScreenContainer testID="e2e-enter-your-password-view">
      <FormTextInput
        autoFocus
        placeholder={i18n.t('Enter_Your_E2E_Password')}
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={submit}
        secureTextEntry
        returnKeyType="send"
        testID="e2e-enter-your-password-view-password"
      />
      <Button
        title={i18n.t('Confirm')}
        onPress={submit}
        disabled={!password}
        loading={isTrying}
        style={styles.button}
        testID="e2e-enter-your-password-view-confirm"
      />
      <Text style={body}>{i18n.t('Enter_Your_Encryption_Password_desc1')}</Text>
      <Text style={body}>{i18n.t('Enter_Your_Encryption_Password_desc2')}</Text>
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  button: { marginTop: 15, marginBottom: 20 },
  body: { fontSize: 14, lineHeight: 22, marginBottom: 8 },
});
