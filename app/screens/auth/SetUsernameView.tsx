/*
 * Lets a logged-in user without a username choose one, starting from a suggestion of the server.
 * Saving sends the name and then logs in again with the token the user already has, so the session
 * goes on with the new name. Both the save and its failure can end in logIn, each with a wish
 * taken beforehand.
 */
import { useEffect, useState } from 'react';
import { Text } from 'react-native';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { useAppSelector } from '@/store';
import { loginRequest } from '@/store/actions/login';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { isUnauthorized } from '@/sync/session/loginRefusal';
import { logIn, wantLogin } from '@/sync/session/wantedLogin';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';
import { sharedStyles } from '@/ui/sharedStyles';

import { formStyles } from './formStyles';
import { useOwnLogin } from './useOwnLogin';
import { useSubmit } from './useSubmit';

/** Asks a new user for the name under which others mention them. */
export function SetUsernameView() {
  const { auxiliaryBackground, titleText } = useColors();
  useOwnLogin();
  const { token, isFromWebView } = useAppSelector(getUserSelector);
  const [username, setUsername] = useState('');

  // Runs once, on mounting. The updater gets the text as it is when the reply arrives: "xiaoming"
  // stays, an empty field takes the suggestion. Reading username here would give the empty text of
  // the first render. Without a context there is no reply, and nothing is set.
  useEffect(() => {
    const suggest = async () => {
      const reply = await getContext()?.client.getUsernameSuggestion();
      // By now the user may have typed a name of their own.
      if (reply?.result) setUsername((typed) => typed || reply.result);
    };
    // Without a suggestion the user thinks of a name alone.
    suggest().catch(logError);
  }, []);

  // The second argument of loginRequest is true here and false after a save. Errors other than an
  // ended session, the missing token among them, are just shown.
  const tellFailure = (error: unknown) => {
    // Where the session is over, trying to go on with it says so, and leads back to the login.
    if (token && isUnauthorized(error))
      logIn(wantLogin(), loginRequest({ resume: token }, true, isFromWebView));
    else showFailure(error);
  };

  const { isSending, submit } = useSubmit(async (context) => {
    if (!token) throw new Error('Nobody is logged in to save the name for');
    // Taken before the save, like in the registration, so that the wish is as old as the submit
    // and not as the reply.
    const wish = wantLogin();
    // Must be through before the login: if it throws, the login is skipped and the form stays as
    // it is for another try.
    await context.client.saveUserProfile({ username });
    logIn(wish, loginRequest({ resume: token }, false, isFromWebView));
  }, tellFailure);
  // The keyboard's submit comes here past the disabled button. The button only asks for some text;
  // a name of spaces alone ends here.
  const save = () => {
    if (username.trim()) void submit();
  };

  return (
    <FormScreenContainer testID="set-username-view" backgroundColor={auxiliaryBackground}>
      <FormContainerInner>
        <Text
          accessibilityRole="header"
          style={[sharedStyles.loginTitle, sharedStyles.textBold, { color: titleText }]}
        >
          {i18n.t('Username')}
        </Text>
        <Text style={[sharedStyles.loginSubtitle, sharedStyles.textRegular, { color: titleText }]}>
          {i18n.t('Set_username_subtitle')}
        </Text>
        <FormTextInput
          autoFocus
          placeholder={i18n.t('Username')}
          value={username}
          onChangeText={setUsername}
          onSubmitEditing={save}
          submitBehavior="submit"
          textContentType="username"
          autoComplete="username-new"
          clearButtonMode="while-editing"
          returnKeyType="send"
          testID="set-username-view-input"
        />
        <Button
          title={i18n.t('Register')}
          onPress={save}
          disabled={!username}
          loading={isSending}
          style={formStyles.submit}
          testID="set-username-view-submit"
        />
      </FormContainerInner>
    </FormScreenContainer>
  );
}
