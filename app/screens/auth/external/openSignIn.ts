import { hasMemberServices } from '@/client/operations/membership';
import i18n from '@/i18n';
import { askFirst, showErrorAlert } from '@/lib/alert';
import { events, logError, logEvent } from '@/lib/log';
import { nameServer } from '@/lib/nameServer';
import { randomString } from '@/lib/randomString';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { checkAddress, WEB_SCHEMES } from '@/platform/addressCheck';
import { signInWithApple } from '@/platform/appleSignIn';
import { links } from '@/platform/links';
import { signIn } from '@/platform/signIn';
import { store } from '@/store';
import type { LoginService } from '@/store/types';
import { expectAnswer, finishOAuth, logInWith } from '@/sync/session/webSignIn';

import { casAddress, getOAuthState, oauthAddress, samlAddress } from './addresses';
import type { AuthenticationParams } from './AuthenticationWebView';
import { readIframeMessage, type SignInAttempt, ssoCredentials } from './completion';
import { followSignIn } from './followSignIn';

const OAUTH_TOKEN = 43;
const SSO_TOKEN = 17;

/** A server that frames its login page can tell by this that the page is wanted, not the app that it serves. */
const FRAMED = '/?iframe-login';

function openWindow(attempt: SignInAttempt, url: string): boolean {
  const { authType, server, ssoToken = '' } = attempt;
  const windows = signIn.windows!;
  if (authType === 'oauth') {
    return windows.openForAnswer(url, ssoToken, (secret) => {
      finishOAuth(ssoToken, secret, true).catch(logError);
    });
  }
  if (authType === 'iframe') {
    // A message comes once, and from the page itself.
    const watch = followSignIn(
      attempt,
      (credentials) => {
        windows.close();
        logInWith(server, credentials);
      },
      0,
    );
    return windows.openForMessages(url + FRAMED, (message) => watch.complete(readIframeMessage(message)));
  }
  return windows.openUntilClosed(url, () => logInWith(server, ssoCredentials(attempt)));
}

/** Shows the pages on which the user signs in. To be called while handling the press, else browsers refuse. */
export function openSignIn({ url, authType, ssoToken }: AuthenticationParams) {
  // A server names these addresses.
  const address = checkAddress(url, WEB_SCHEMES);
  if (!signIn.windows) {
    NavigationService.navigate('AuthenticationWebView', { url: address, authType, ssoToken });
    return;
  }
  const { server } = store.getState().server;
  if (!openWindow({ authType, server, ssoToken }, address)) {
    showErrorAlert(i18n.t('Window_blocked'), i18n.t('Oops'));
  }
}

function openOAuth(service: LoginService) {
  const { server, settings } = store.getState();
  const ssoToken = randomString(OAUTH_TOKEN);
  // Google refuses to show its login within apps: there the system's browser has it.
  const isOutside = !signIn.windows && service.name === 'google' && service.authType === 'oauth';
  const comesBack = isOutside || signIn.windows;
  const state = getOAuthState(
    ssoToken,
    comesBack ? { loginStyle: 'redirect', redirectUrl: signIn.callback } : { loginStyle: 'popup' },
  );
  const url = oauthAddress({ service, settings, server: server.server, state });
  if (!url) return;
  if (comesBack) expectAnswer({ server: server.server, credentialToken: ssoToken }).catch(logError);
  if (isOutside) links.open(url).catch(showFailure);
  else openSignIn({ url, authType: 'oauth', ssoToken });
}

function openSso(service: LoginService, authType: 'saml' | 'cas') {
  const { server, settings } = store.getState();
  const ssoToken = randomString(SSO_TOKEN);
  const url =
    authType === 'saml'
      ? samlAddress(service, server.server, ssoToken)
      : casAddress(settings, server.server, ssoToken);
  openSignIn({ url, authType, ssoToken });
}

/** Apple vouches for the user to this app, whichever server then says so: another could pass that on to the operator's. */
const isAgreed = async (server: string) =>
  hasMemberServices({ server }) ||
  askFirst({
    title: i18n.t('Login'),
    message: i18n.t('Apple_login_elsewhere', { server: nameServer(server) }),
    confirmationText: i18n.t('Login'),
  });

async function openApple() {
  const { server } = store.getState().server;
  try {
    if (!(await isAgreed(server))) return;
    logInWith(server, await signInWithApple());
  } catch {
    logEvent(events.ENTER_WITH_APPLE_F);
  }
}

const OAUTH_EVENTS: Partial<Record<string, string>> = {
  facebook: events.ENTER_WITH_FACEBOOK,
  github: events.ENTER_WITH_GITHUB,
  gitlab: events.ENTER_WITH_GITLAB,
  google: events.ENTER_WITH_GOOGLE,
  linkedin: events.ENTER_WITH_LINKEDIN,
  'meteor-developer': events.ENTER_WITH_METEOR,
  twitter: events.ENTER_WITH_TWITTER,
  wordpress: events.ENTER_WITH_WORDPRESS,
};

/** Begins the login that a service's button stands for. */
export function signInWith(service: LoginService) {
  try {
    switch (service.authType) {
      case 'oauth':
        logEvent(OAUTH_EVENTS[service.name]);
        return openOAuth(service);
      case 'oauth_custom':
        logEvent(events.ENTER_WITH_CUSTOM_OAUTH);
        return openOAuth(service);
      case 'saml':
        logEvent(events.ENTER_WITH_SAML);
        return openSso(service, 'saml');
      case 'cas':
        logEvent(events.ENTER_WITH_CAS);
        return openSso(service, 'cas');
      case 'apple':
        logEvent(events.ENTER_WITH_APPLE);
        return void openApple();
    }
  } catch (error) {
    // The server named an address that can't be opened.
    showFailure(error);
  }
}
