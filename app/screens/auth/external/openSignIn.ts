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
import type { SignInRequest } from '@/sync/session/signInRequest';
import { wantLogin } from '@/sync/session/wantedLogin';
import { expectAnswer, finishOAuth, logInWith } from '@/sync/session/webSignIn';

import { casAddress, getOAuthState, oauthAddress, samlAddress } from './addresses';
import type { AuthenticationParams } from './AuthenticationWebView';
import { readIframeMessage, type SignInAttempt, ssoCredentials } from './completion';
import { followSignIn } from './followSignIn';

const OAUTH_TOKEN = 43;
const SSO_TOKEN = 17;

/** A server that frames its login page can tell by this that the page is wanted, not the app that it serves. */
const FRAMED = '/?iframe-login';

function openWindow(wish: AbortSignal, attempt: SignInAttempt, url: string): boolean {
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
        logInWith(wish, server, credentials);
      },
      0,
    );
    // It may still ask the user something, which is nothing to whoever comes next.
    wish.addEventListener('abort', () => {
      watch.stop();
      windows.close();
    });
    return windows.openForMessages(url + FRAMED, (message) => watch.complete(readIframeMessage(message)));
  }
  // Whoever closed the window without signing in is refused, and knows why.
  return windows.openUntilClosed(url, () => logInWith(wish, server, ssoCredentials(attempt), true, null));
}

/** Shows the pages on which the user signs in. To be called while handling the press, else browsers refuse. */
export function openSignIn({ url, authType, ssoToken }: AuthenticationParams, wish = wantLogin()) {
  // A server names these addresses.
  const address = checkAddress(url, WEB_SCHEMES);
  if (!signIn.windows) {
    NavigationService.navigate('AuthenticationWebView', { url: address, authType, ssoToken });
    return;
  }
  const { server } = store.getState().server;
  if (!openWindow(wish, { authType, server, ssoToken }, address)) {
    showErrorAlert(i18n.t('Window_blocked'), i18n.t('Oops'));
  }
}

/**
 * Whether a server may get the word of a service that vouches for the user to this app, whichever server then asks: another
 * one could get into the user's account at the operator's with it.
 */
const mayHear = async (server: string, service: string) =>
  hasMemberServices({ server }) ||
  askFirst({
    title: i18n.t('Login'),
    message: i18n.t('Login_elsewhere', { server: nameServer(server), service }),
    confirmationText: i18n.t('Login'),
  });

/** The answer comes as a link, which doesn't say which chat server it is from. */
async function openOutside(wish: AbortSignal, url: string, request: SignInRequest) {
  try {
    if (!(await mayHear(request.server, 'Google'))) return;
    await expectAnswer(wish, request).catch(logError);
    await links.open(url);
  } catch (error) {
    showFailure(error);
  }
}

function openOAuth(service: LoginService) {
  const { server: at, settings } = store.getState();
  const { server } = at;
  const ssoToken = randomString(OAUTH_TOKEN);
  // Google refuses to show its login within apps: there the system's browser has it.
  const isOutside = !signIn.windows && service.name === 'google' && service.authType === 'oauth';
  const state = getOAuthState(
    ssoToken,
    isOutside || signIn.windows
      ? { loginStyle: 'redirect', redirectUrl: signIn.callback }
      : { loginStyle: 'popup' },
  );
  const url = oauthAddress({ service, settings, server, state });
  if (!url) return;
  const wish = wantLogin();
  const request = { server, credentialToken: ssoToken };
  if (isOutside) {
    void openOutside(wish, url, request);
    return;
  }
  // Chat servers answer within their own origin. What comes to a browser's for another server is the operator's word,
  // which that one has led the user to, and nobody expects it.
  if (signIn.windows && hasMemberServices({ server })) expectAnswer(wish, request).catch(logError);
  openSignIn({ url, authType: 'oauth', ssoToken }, wish);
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

async function openApple() {
  const { server } = store.getState().server;
  const wish = wantLogin();
  try {
    if (!(await mayHear(server, 'Apple'))) return;
    logInWith(wish, server, await signInWithApple());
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
