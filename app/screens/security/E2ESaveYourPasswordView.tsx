/*
 * Gets the generated password through confirmPassword and shows one of three things: the password
 * with its buttons, a notice that it is settled, or the state of loading. The answer alone doesn't
 * decide, since the banner in the store has a say as long as the screen is open. Once the user
 * confirms, the password is forgotten first and the screen closes after that.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { events, logError, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { copyText } from '@/screens/shared/copyText';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { confirmPassword, forgetGeneratedPassword } from '@/sync/encryption/ownKeys';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { Notice } from '@/ui/Notice';
import { sharedStyles } from '@/ui/sharedStyles';

type Props = ScreenProps<'E2ESaveYourPasswordView'>;

/** Shows the password that was made for the user, until the user has saved it. */
export function E2ESaveYourPasswordView({ navigation }: Props) {
  const server = useAppSelector((state) => state.server.server);
  const banner = useAppSelector((state) => state.encryption.banner);
  // The password is wrapped in an object so that an answer without one differs from no answer yet:
  // the first leads to the notice, the second to FirstLoad.
  const { answer, failure, retry } = useAnswer('password', async (context) => ({
    password: await confirmPassword(context),
  }));
  // What it shows stays while the screen closes.
  const [isSaved, setSaved] = useState(false);

  // This screen goes before the other comes, so that the way back from entering the password
  // doesn't end at the notice.
  const enter = () => {
    navigation.pop();
    NavigationService.navigate('E2EEnterYourPasswordView');
  };
  const save = async () => {
    logEvent(events.E2E_SAVE_PW_SAVED);
    // Stands before the await because the banner may change while the password is being forgotten.
    // Set later, the notice could show for a moment before the screen closes.
    setSaved(true);
    try {
      // Closing waits for this. If it fails, the screen stays with the password on it, and the
      // button can be pressed again.
      await forgetGeneratedPassword(server);
      navigation.pop();
    } catch (error) {
      logError(error);
    }
  };

  // The next connection, or another page of this browser, may tell that there is none to save any more.
  const password = (isSaved || banner === 'SAVE_PASSWORD') && answer?.password;
  // The order of the cases matters. With an answer that holds a password, the banner SAVE_PASSWORD
  // shows it, while REQUEST_PASSWORD shows the notice with a button to the other screen. Without
  // either banner the notice has no button text. FirstLoad is left for when there is no answer.
  return (
    <FormScreenContainer testID="e2e-save-password-view">
      {password ? (
        <PasswordToSave
          password={password}
          onExplain={() => navigation.navigate('E2EHowItWorksView')}
          onSaved={save}
        />
      ) : answer ? (
        <Notice
          icon="encrypted"
          title={i18n.t('Encryption_password_settled')}
          action={banner === 'REQUEST_PASSWORD' ? i18n.t('Enter_Your_E2E_Password') : undefined}
          onPress={enter}
        />
      ) : (
        <FirstLoad failure={failure} onRetry={retry} />
      )}
    </FormScreenContainer>
  );
}

type PasswordProps = { password: string; onExplain: () => void; onSaved: () => void };

/**
 * Keeps no state: it logs what is pressed and leaves navigation and saving to its caller, so it is
 * drawn just while there is a password to show.
 */
function PasswordToSave({ password, onExplain, onSaved }: PasswordProps) {
  const { bodyText, dangerColor, titleText, chatComponentBackground } = useColors();
  const copy = () => {
    logEvent(events.E2E_SAVE_PW_COPY);
    void copyText(password);
  };
  const explain = () => {
    logEvent(events.E2E_SAVE_PW_HOW_IT_WORKS);
    onExplain();
  };
  const body = [sharedStyles.textRegular, styles.body, { color: bodyText }];
  // Spread into two buttons below. The const assertion keeps the type at the literal 'secondary',
  // which would otherwise widen to string.
  const secondary = { type: 'secondary', backgroundColor: chatComponentBackground } as const;
  return (
    <>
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
        onPress={onSaved}
        testID="e2e-save-password-view-saved-password"
      />
    </>
  );
}

const styles = StyleSheet.create({
  body: { fontSize: 14, lineHeight: 22 },
  middle: { alignItems: 'center', marginVertical: 24 },
  password: { fontSize: 24, lineHeight: 34, marginVertical: 12, textAlign: 'center' },
  copy: { minWidth: 72, minHeight: 32, marginBottom: 0 },
  info: { marginBottom: 24 },
});
