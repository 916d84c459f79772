/*
 * Lists the three outside sign-in services and handles the browser's return from the identity
 * provider for each protocol. Every return route hands the provider's code or ticket, together
 * with a credential token, to `workspace.signIns.accept`, and a falsy result ends on the failure
 * page. The client later presents the same credential token, and `findVouchedUser` uses it to look
 * up the accepted answer and its user. The two halves share nothing but `signIns`, so acceptance
 * has to come before the lookup.
 */
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import { Reply } from '../calls/reply';
import { identityProvider } from '../http/identity-provider';
import { webPage } from '../http/web-page';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

const PHONE_CALLBACK = 'zentrel://auth';

/** Signing in through the identity provider: one service of each protocol. */
export function addOutsideLogins({ calls }: Services) {
  calls.openRest('GET settings.oauth', ({ origin }) => ({
    services: [
      {
        name: '栖木通行证',
        service: 'pass',
        custom: true,
        clientId: 'halvora',
        serverURL: identityProvider(new URL(origin)),
        authorizePath: '/oauth/authorize',
        scope: 'openid',
      },
      {
        service: 'saml',
        buttonLabelText: '企业帐号登录',
        buttonColor: '#3d5a80',
        buttonLabelColor: '#ffffff',
        clientConfig: { provider: 'company' },
      },
      { service: 'cas', name: '统一身份认证' },
    ],
  }));

  calls.openRest('GET /_oauth/:service', ({ workspace, query, origin }) => {
    // A state that is missing or cannot be parsed comes back as an empty record, so the route goes
    // on with defaults instead of throwing.
    const state = readState(query.get('state'));
    const credentialToken = String(state.credentialToken ?? '');
    const credentialSecret = workspace.signIns.accept(query.get('code'), credentialToken);
    if (!credentialSecret) return failed();
    const answer = { credentialToken, credentialSecret };
    if (state.loginStyle !== 'redirect') {
      // The answer travels in the fragment, which a browser keeps to itself instead of sending it
      // with the request for the done page.
      return redirect(`${origin}/_oauth/done?close#${JSON.stringify(answer)}`);
    }
    const target = String(state.redirectUrl);
    // The answer is handed over only to the phone callback or to an address of exactly this
    // origin. `canParse` has to come first, because `new URL` throws on text such as "undefined",
    // which `String` makes of a missing `redirectUrl`.
    const isOwn = target === PHONE_CALLBACK || (URL.canParse(target) && new URL(target).origin === origin);
    return isOwn ? redirect(`${target}?${new URLSearchParams({ type: 'oauth', ...answer })}`) : failed();
  });
  calls.openRest('GET /_oauth/done', done);

  calls.openRest('GET /_saml/authorize/:provider/:token', ({ path, origin }) => {
    // Encoded whole, so that its colon and slashes stay within the one query value.
    const target = encodeURIComponent(`${origin}/_saml/validate/${path.provider}/${path.token}`);
    return redirect(`${identityProvider(new URL(origin))}/saml?redirect_uri=${target}`);
  });
  calls.openRest('GET /_saml/validate/:provider/:token', ({ workspace, path, query }) =>
    workspace.signIns.accept(query.get('code'), path.token!) ? done() : failed(),
  );

  calls.openRest('GET /_cas/:token', ({ workspace, path, query }) =>
    workspace.signIns.accept(query.get('ticket'), path.token!) ? done() : failed(),
  );
}

/** Whom the identity provider has vouched for; nothing when the credentials are of another kind. */
export function findVouchedUser({ signIns, users }: Workspace, given: Record<string, unknown>) {
  const { oauth, cas, saml } = given;
  if (!oauth && !cas && !saml) return undefined;
  // OAuth and CAS nest their credentials in their own field, whereas SAML leaves them beside its
  // marker, hence the fallback to `given` itself.
  const { credentialToken, credentialSecret } = asRecord(oauth ?? cas ?? given);
  const answer = signIns.find(credentialToken);
  const user = users.get(answer?.userId ?? '');
  if (!user || (oauth && credentialSecret !== answer?.secret)) {
    throw new CallError(403, 'No matching login attempt found', { status: 401 });
  }
  // Nothing is spent here: the caller receives a function for it and decides when the attempt is
  // used up.
  return { user, spend: () => signIns.spend(String(credentialToken)) };
}

function readState(text: string | null): Record<string, unknown> {
  try {
    return asRecord(JSON.parse(Buffer.from(text ?? '', 'base64url').toString()));
  } catch {
    return {};
  }
}

const redirect = (Location: string) => new Reply(302, { Location }, '');
const failed = () => webPage('登录没有完成', '<p class="note">请关闭此窗口，重新登录。</p>');
const done = () =>
  webPage('登录完成', '<p class="note">可以关闭此窗口。</p><script>window.close();</script>');
