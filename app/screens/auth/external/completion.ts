import { belongsTo } from '@/client/credentials';

export type AuthType = 'oauth' | 'saml' | 'cas' | 'iframe';

/** What a sign-in was begun with, and the token under which its answer is kept. */
export type SignInAttempt = { authType: AuthType; server: string; ssoToken?: string };

type Credentials = Record<string, unknown>;
export type Completion = Credentials | 'ask-server';

const asRecord = (value: unknown): Credentials => Object(value) as Credentials;

export const ssoCredentials = ({ authType, ssoToken }: SignInAttempt): Credentials =>
  authType === 'saml' ? { credentialToken: ssoToken, saml: true } : { cas: { credentialToken: ssoToken } };

/** What the chat server's own login page reports: a token, or that the server can be asked for one. */
export function readIframeMessage(message: unknown): Completion | undefined {
  const { event, token, loginToken } = asRecord(message);
  if (event === 'try-iframe-login') return 'ask-server';
  const resume = token || loginToken;
  return event === 'login-with-token' && typeof resume === 'string' ? { resume } : undefined;
}

/** Pages carry records behind the "#" of their address; some services put another "#" behind that. */
function readFragment(hash: string): Credentials {
  try {
    return asRecord(JSON.parse(decodeURIComponent(hash.split('#')[1] ?? '')));
  } catch {
    return {};
  }
}

/** Whether a page's address ends the sign-in, and with what. Pages of other origins than the server's never do. */
export function readCompletion(attempt: SignInAttempt, address: string): Completion | undefined {
  const { authType, server, ssoToken } = attempt;
  if (!belongsTo(server, address)) return undefined;
  const { pathname, searchParams, hash } = new URL(address);
  if (authType === 'iframe') return readIframeMessage(readFragment(hash));
  if (authType === 'oauth') {
    const { credentialToken, credentialSecret } = readFragment(hash);
    return credentialToken === ssoToken && credentialSecret
      ? { oauth: { credentialToken, credentialSecret } }
      : undefined;
  }
  // Servers may keep the answer under a token of their own.
  const answered = authType === 'saml' && searchParams.get('saml_idp_credentialToken');
  const isComplete =
    pathname.includes('validate') ||
    searchParams.has('ticket') ||
    searchParams.has('saml_idp_credentialToken');
  return isComplete ? ssoCredentials({ ...attempt, ssoToken: answered || ssoToken }) : undefined;
}
