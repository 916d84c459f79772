/*
 * Builds the addresses at which the sign-ins begin; opening them is left to the caller. For OAuth,
 * the caller first packs its token with getOAuthState and passes the result to oauthAddress, which
 * turns to the custom address or to the table of providers. SAML and CAS need no state, as their
 * token is part of a path.
 */
import type { LoginService, Settings } from '@/store/types';

/** How a chat server hands over the answer: on a page of its own, or to the app's callback address. */
type LoginStyle = { loginStyle: 'popup' } | { loginStyle: 'redirect'; redirectUrl: string };

/** What goes through the service and comes back to the chat server, as URL-safe Base64. */
export function getOAuthState(credentialToken: string, style: LoginStyle): string {
  const { loginStyle, ...rest } = style;
  // For a popup the rest is empty, so the record has no redirectUrl.
  const text = JSON.stringify({ loginStyle, credentialToken, isCordova: true, ...rest });
  // btoa throws on characters above U+00FF, so the token and the callback must stay below that.
  // With "+", "/" and the padding replaced or dropped, the state can stand in a query without
  // escaping.
  return btoa(text).replace(/\+/g, '-').replace(/\//g, '_').replace(/=+$/, '');
}

type Request = { service: LoginService; settings: Settings; server: string; state: string };

/**
 * Trims before cutting the slashes, as a trailing space would shield them. A missing value becomes
 * an empty string, which lets the caller fall back with "||".
 */
const withoutSlashes = (address: unknown) =>
  String(address ?? '')
    .trim()
    .replace(/\/+$/, '');

/** The login pages of the services that every chat server knows, by the service's name. */
const providers: Record<string, (request: Request) => string> = {
  facebook: ({ service, server, state }) =>
    `https://m.facebook.com/v2.9/dialog/oauth?client_id=${service.clientId}&redirect_uri=${server}/_oauth/facebook?close` +
    `&scope=email&state=${state}&display=touch`,

  // Starts at GitHub's login page and gives the authorization as the path to return to. Unencoded,
  // the "&" in that path would end return_to early and make the rest parameters of the login page.
  github({ service, server, state }) {
    const onward =
      `?client_id=${service.clientId}&redirect_uri=${server}/_oauth/github?close` +
      `&scope=user:email&state=${state}`;
    return (
      `https://github.com/login?client_id=${service.clientId}` +
      `&return_to=${encodeURIComponent('/login/oauth/authorize')}${encodeURIComponent(onward)}`
    );
  },

  gitlab: ({ service, settings, server, state }) =>
    `${withoutSlashes(settings.API_Gitlab_URL) || 'https://gitlab.com'}/oauth/authorize?client_id=${service.clientId}` +
    `&redirect_uri=${server}/_oauth/gitlab?close&scope=read_user&state=${state}&response_type=code`,

  google: ({ service, server, state }) =>
    `https://accounts.google.com/o/oauth2/auth?client_id=${service.clientId}` +
    `&redirect_uri=${server}/_oauth/google?close&scope=email&state=${state}&response_type=code`,

  linkedin: ({ service, server, state }) =>
    `https://www.linkedin.com/oauth/v2/authorization?client_id=${service.clientId}` +
    `&redirect_uri=${server}/_oauth/linkedin?close&scope=r_liteprofile,r_emailaddress&state=${state}&response_type=code`,

  'meteor-developer': ({ service, server, state }) =>
    `https://www.meteor.com/oauth2/authorize?client_id=${service.clientId}` +
    `&redirect_uri=${server}/_oauth/meteor-developer&state=${state}&response_type=code`,

  // Begins at the chat server, which leads on to the service, so no client ID is needed here.
  twitter: ({ server, state }) => `${server}/_oauth/twitter/?requestTokenAndRedirect=true&state=${state}`,

  wordpress: ({ service, server, state }) =>
    `${service.serverURL}/oauth/authorize?client_id=${service.clientId}` +
    `&redirect_uri=${server}/_oauth/wordpress?close&scope=openid&state=${state}&response_type=code`,
};

function customAddress({ service, server, state }: Request): string {
  const tail =
    `${service.authorizePath}?client_id=${service.clientId}&redirect_uri=${server}/_oauth/${service.service}` +
    `&response_type=code&state=${state}&scope=${service.scope}`;
  return tail.includes(String(service.serverURL)) ? tail : `${service.serverURL}${tail}`;
}

/** Where to sign in; nothing for a service that the app doesn't know. */
export function oauthAddress(request: Request): string | undefined {
  const { name, authType } = request.service;
  if (authType === 'oauth_custom') return customAddress(request);
  // Without the check for own keys, a service named "constructor" would find an inherited function
  // and call it.
  return Object.hasOwn(providers, name) ? providers[name]?.(request) : undefined;
}

export const samlAddress = ({ clientConfig }: LoginService, server: string, token: string) =>
  `${server}/_saml/authorize/${Object(clientConfig).provider}/${token}`;

/**
 * The token is in the address to which CAS returns the user with a ticket, and that ticket is what
 * readCompletion looks for.
 */
export const casAddress = ({ CAS_login_url }: Settings, server: string, token: string) =>
  `${CAS_login_url}?service=${server}/_cas/${token}`;
