import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { events, logError, logEvent } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { copyText } from '@/screens/shared/copyText';
import { useAppSelector } from '@/store';
import { forgetGeneratedPassword, readGeneratedPassword } from '@/sync/encryption/ownKeys';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { sharedStyles } from '@/ui/sharedStyles';

/** Shows the password that was made for the user, until the user has saved it. */
export function E2ESaveYourPasswordView({ navigation }: ScreenProps<'E2ESaveYourPasswordView'>) {
  const { bodyText, dangerColor, titleText, chatComponentBackground } = useColors();
  const server = useAppSelector((state) => state.server.server);
  const [password, setPassword] = useState('');

  useEffect(() => {
    let isShown = true;
    void readGeneratedPassword(server).then((stored) => isShown && setPassword(stored ?? ''));
    return () => {
      isShown = false;
    };
  }, [server]);

  const copy = () => {
    logEvent(events.E2E_SAVE_PW_COPY);
    void copyText(password);
  };
  const explain = () => {
    logEvent(events.E2E_SAVE_PW_HOW_IT_WORKS);
    navigation.navigate('E2EHowItWorksView');
  };
  const confirm = async () => {
    logEvent(events.E2E_SAVE_PW_SAVED);
    try {
      await forgetGeneratedPassword(server);
      navigation.pop();
    } catch (error) {
      logError(error);
    }
  };

  const body = [sharedStyles.textRegular, styles.body, { color: bodyText }];
  const secondary = { type: 'secondary', backgroundColor: chatComponentBackground } as const;
  return (
    <FormScreenContainer testID="e2e-save-password-view">
      <Text style={[body, { color: dangerColor }]}>{i18n.t('Save_Your_Encryption_Password_warning')}</Text>
      <View style={styles.middle}>
        <Text style={body}>{i18n.t('Your_password_is')}</Text>
        <Text
          selectable
          style={[sharedStyles.textBold, styles.password, { color: titleText }]}
          testID="e2e-save-password-view-password"
        >
          {password}
        </Text>
        <Button {...secondary} title={i18n.t('Copy')} onPress={copy} fontSize={12} style={styles.copy} />
      </View>
      <Text style={[body, styles.info]}>{i18n.t('Save_Your_Encryption_Password_info')}</Text>
      <Button
        {...secondary}
        title={i18n.t('How_It_Works')}
        onPress={explain}
        testID="e2e-save-password-view-how-it-works"
      />
      <Button
        title={i18n.t('I_Saved_My_E2E_Password')}
        onPress={confirm}
        testID="e2e-save-password-view-saved-password"
      />
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  body: { fontSize: 14, lineHeight: 22 },
  middle: { alignItems: 'center', marginVertical: 24 },
  // Keeps its line free until the password is read.
  password: { fontSize: 24, lineHeight: 34, minHeight: 34, marginVertical: 12, textAlign: 'center' },
  copy: { minWidth: 72, minHeight: 32, marginBottom: 0 },
  info: { marginBottom: 24 },
});
