/*
 * Shows a server's picture, name and address from its settings in the store, and offers the ways
 * in that it allows. Login and registration appear independently of each other, each by its own
 * selector. Where each leads depends on the server and the device: a framed login opens the
 * server's own sign-in, and a carrier login decides between the two registration screens.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { getShowLoginButton, getShowRegistration } from '@/store/selectors';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { sharedStyles } from '@/ui/sharedStyles';

import { openSignIn } from './external/openSignIn';
import { OtherServer } from './OtherServer';
import { ServerAvatar } from './ServerAvatar';
import { useHasCarrierLogin } from './useCarrierLogin';
import { useOwnLogin } from './useOwnLogin';

/** The card of the server that the user is about to enter. */
export function WorkspaceView({ navigation }: ScreenProps<'WorkspaceView'>) {
  const { titleText, auxiliaryText, chatComponentBackground } = useColors();
  useOwnLogin();
  const server = useAppSelector((state) => state.server.server);
  const settings = useAppSelector((state) => state.settings);
  const canLogIn = useAppSelector(getShowLoginButton);
  const canRegister = useAppSelector(getShowRegistration);
  const { Accounts_iframe_enabled: isFramed } = settings;
  const isOneClick = useHasCarrierLogin();
  // Object() turns a missing setting into an empty object, so the reads below give undefined
  // instead of throwing, and the avatar's place stays empty. An uploaded url goes before
  // defaultUrl, which only steps in for null or undefined.
  const picture = Object(settings.Assets_favicon_512);

  // With pop, a LoginView that is already in the stack is returned to, instead of a second one
  // being put on top.
  const logIn = () => {
    if (isFramed) openSignIn({ url: server, authType: 'iframe' });
    else navigation.navigate('LoginView', undefined, { pop: true });
  };

  // The one-click screen gets the site's name as its title. The fallback keeps a missing name from
  // being shown as the word "undefined".
  const register = () => {
    if (isOneClick) navigation.navigate('RegisterView', { title: String(settings.Site_Name ?? '') });
    else navigation.navigate('SMSRegisterView');
  };

  // The replacement text stands in for the register button, but not on a framed server: there,
  // without registration, neither is shown.
  return (
    <FormScreenContainer testID="workspace-view">
      <FormContainerInner>
        <OtherServer />
        <View style={styles.card}>
          <ServerAvatar url={server} image={picture.url ?? picture.defaultUrl} />
          <Text style={[sharedStyles.textSemibold, styles.name, { color: titleText }]}>
            {String(settings.Site_Name ?? '')}
          </Text>
          <Text selectable style={[sharedStyles.textRegular, styles.text, { color: auxiliaryText }]}>
            {String(settings.Site_Url ?? '')}
          </Text>
        </View>
        {canLogIn ? <Button title={i18n.t('Login')} onPress={logIn} testID="workspace-view-login" /> : null}
        {canRegister ? (
          <Button
            title={i18n.t('Create_account')}
            type="secondary"
            backgroundColor={chatComponentBackground}
            onPress={register}
            testID="workspace-view-register"
          />
        ) : null}
        {!canRegister && !isFramed ? (
          <Text style={[sharedStyles.textRegular, styles.text, { color: auxiliaryText }]}>
            {String(settings.Accounts_RegistrationForm_LinkReplacementText ?? '')}
          </Text>
        ) : null}
      </FormContainerInner>
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', marginBottom: 32 },
  name: { fontSize: 16, lineHeight: 24, textAlign: 'center' },
  text: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
