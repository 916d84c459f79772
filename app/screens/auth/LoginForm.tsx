/*
 * Frames the logins with typed credentials: a form screen supplies its fields and validity,
 * `useLogIn` makes the handler that sends them, and `LoginForm` puts heading, button and further
 * links around them. Whether the form appears at all depends on a server setting, while the
 * external logins are placed above it in either case. The running state comes from the store, so
 * handler and button agree on it.
 */
import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { Keyboard } from 'react-native';

import i18n from '@/i18n';
import { useAppSelector } from '@/store';
import { loginRequest } from '@/store/actions/login';
import type { Credentials } from '@/store/types';
import { logIn, wantLogin } from '@/sync/session/wantedLogin';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';

import { ExternalLoginButtons } from './external/ExternalLoginButtons';
import { FormHeading } from './FormHeading';
import { formStyles } from './formStyles';
import { LegalButton } from './LegalButton';
import { LoginFormPlace } from './LoginFormPlace';
import { OtherServer } from './OtherServer';
import { useOwnLogin } from './useOwnLogin';

/**
 * The test ID can be set by each screen, since several of them share these options.
 */
export const loginFormOptions = (title: string, legalTestID = 'login-view-more'): StackNavigationOptions => ({
  title,
  headerRight: () => <LegalButton testID={legalTestID} />,
});

/** Logs in with what was typed, once that can be valid and while no login runs. */
export function useLogIn(credentials: Credentials, isValid: boolean) {
  // The returned handler sees the values of the render that made it, so it must be taken afresh on
  // each render and not kept.
  const isFetching = useAppSelector((state) => state.login.isFetching);
  return () => {
    if (!isValid || isFetching) return;
    Keyboard.dismiss();
    logIn(wantLogin(), loginRequest(credentials));
  };
}

type Props = {
  /** The fields. */
  children: ReactNode;
  /**
   * Only disables the button. `onSubmit` has to check for itself when a field's submit key calls
   * it too, as the handler from `useLogIn` does.
   */
  isValid: boolean;
  onSubmit: () => void;
  /** What else the user can do, below the button. */
  others?: ReactNode;
};

/** The screen of a login with typed credentials, where the server offers one. */
export function LoginForm({ children, isValid, onSubmit, others }: Props) {
  useOwnLogin();
  const isFetching = useAppSelector((state) => state.login.isFetching);
  // Undefined until the server has told its settings. Both undefined and false lead to
  // `LoginFormPlace`, which tells them apart: it waits or offers a retry for the first and stays
  // empty for the second. The external buttons get undefined passed on as it is, so they can tell
  // them apart as well.
  const isOffered = useAppSelector((state) => state.settings.Accounts_ShowFormLogin);
  return (
    <FormScreenContainer testID="login-view">
      <FormContainerInner>
        <OtherServer />
        <ExternalLoginButtons separator={isOffered === undefined ? undefined : !!isOffered} />
        {isOffered ? (
          <>
            <FormHeading title={i18n.t('Login')} />
            {children}
            <Button
              title={i18n.t('Login')}
              onPress={onSubmit}
              loading={isFetching}
              disabled={!isValid}
              style={formStyles.submit}
              testID="login-view-submit"
            />
            {others}
          </>
        ) : (
          <LoginFormPlace />
        )}
      </FormContainerInner>
    </FormScreenContainer>
  );
}
