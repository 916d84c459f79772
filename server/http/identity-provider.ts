/*
 * Plays a company's sign-in service, where an account is picked from a list instead of typing a
 * password. It offers three ways back to the chat server: a ticket for CAS, a code for a redirect,
 * and a login token posted out of a frame. The tickets, codes and tokens come from the workspace,
 * which must recognise them later. signInPage chooses by host name between the provider's pages
 * and the chat server's page that frames them.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Reply } from '../calls/reply';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { sendReply } from './request';
import { webPage } from './web-page';

/** Stands for the company's identity provider, on an origin of its own as it would be there. */
const HOST = 'id.localhost';
/**
 * User names, looked up in the current workspace. Those that its seed lacks don't appear in the
 * list.
 */
const ACCOUNTS = ['demo', 'second', 'admin', 'agent'];

/** What the app's web views call themselves. */
const WEB_VIEW = /iPhone OS 10_3_1|SM-G920V/;

export const identityProvider = ({ host }: URL) => `http://id.${host}`;

/**
 * Both settings must exist in the workspace already, as the lookup is not checked.
 */
export function offerIdentityProvider({ settings }: Workspace, port: number) {
  const offered = { CAS_enabled: true, CAS_login_url: `http://${HOST}:${port}/cas/login` };
  for (const [id, value] of Object.entries(offered)) settings.set(settings.get(id)!, value);
}

/** Whether a page of the provider is asked for, or the chat server's own one that frames it. */
export function isSignInPage({ settings }: Workspace, { headers }: IncomingMessage, url: URL): boolean {
  if (url.hostname === HOST) return true;
  const isWanted = url.searchParams.has('iframe-login') || WEB_VIEW.test(headers['user-agent'] ?? '');
  // The app lives at "/" too, so its start page gives way only if the request asks for the frame
  // or comes from a web view, and the setting is exactly true.
  return url.pathname === '/' && isWanted && settings.get('Accounts_iframe_enabled')?.value === true;
}

export function signInPage(workspace: Workspace, url: URL, response: ServerResponse) {
  sendReply(response, url.hostname === HOST ? providerPage(workspace, url) : framingPage(url));
}

/** Each protocol has its names for where to go back to, and for what to bring along. */
function providerPage(workspace: Workspace, { pathname, searchParams, host }: URL): Reply {
  // The link is made for each listed account while the page is built, so every account shown has
  // its own token or ticket before anything is clicked.
  const choices = (link: (user: User) => string) =>
    ACCOUNTS.flatMap((name) => {
      const user = workspace.users.named(name);
      return user ? [account(user, link(user), host.replace('id.', ''))] : [];
    }).join('\n');
  const page = (content: string) =>
    webPage('选择帐号', `${STYLE}<p class="note">栖木统一身份认证</p>\n${content}`);

  // The framed page leads nowhere by itself. Its links carry login tokens, and the script added
  // behind them posts the chosen one to the page around it.
  if (pathname === '/frame') {
    const token = (user: User) => `data-token="${workspace.tokens.issue(user._id)}" href="#"`;
    return page(choices(token) + POST_TOKEN);
  }
  // Any path other than /cas/login is treated as a redirect with a code.
  const [returnTo, ticketName] = pathname === '/cas/login' ? ['service', 'ticket'] : ['redirect_uri', 'code'];
  const target = searchParams.get(returnTo) ?? '';
  // The way back must lead to the chat server that belongs to this provider, port included. At
  // id.localhost:3000 a target on localhost:3000 passes, and one on localhost:4000 is refused.
  if (!URL.canParse(target) || `id.${new URL(target).host}` !== host) {
    return webPage('无法登录', '<p class="note">返回地址不属于本工作区。</p>');
  }
  return page(
    choices((user) => {
      const back = new URL(target);
      // Setting the parameter on a parsed address keeps whatever query the target already had.
      back.searchParams.set(ticketName, workspace.signIns.issueTicket(user._id));
      // Handed back unchanged, so that the client can match the answer with its own request.
      const state = searchParams.get('state');
      if (state) back.searchParams.set('state', state);
      return `href="${escape(back.href)}"`;
    }),
  );
}

/**
 * Writes each sign as its character number, so "&" becomes "&#38;". One pass covers all signs,
 * hence an "&" that was just written is not replaced again.
 */
const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

/**
 * The link comes as finished attributes, because the framed page needs a data attribute where the
 * other pages need an address.
 */
const account = ({ username, name }: User, link: string, chat: string) =>
  `<a class="account" ${link}><img src="http://${chat}/avatar/${username}?size=80" alt="">` +
  `<span><b>${escape(name)}</b><small>${username}</small></span></a>`;

/** What the framed page posts, the page around it hands on to the app. */
const framingPage = (url: URL) =>
  webPage(
    '登录工作区',
    `<style>iframe { width: calc(100% + 40px); height: 480px; border: 0; margin: 0 -20px; }</style>
<iframe src="${identityProvider(url)}/frame" title="统一身份认证"></iframe>
<script>
addEventListener('message', ({ data, origin }) => {
  if (origin === '${identityProvider(url)}') opener?.postMessage(data, location.origin);
});
</script>`,
  );

/**
 * A click may land on the picture or the name inside a link, so the script climbs to the element
 * that holds the token.
 */
const POST_TOKEN = `<script>
addEventListener('click', (event) => {
  const loginToken = event.target.closest('[data-token]')?.dataset.token;
  if (loginToken) parent.postMessage({ event: 'login-with-token', loginToken }, '*');
});
</script>`;

/**
 * The colours are variables that webPage defines, which lets the list follow light and dark mode.
 */
const STYLE = `<style>
.account { display: flex; align-items: center; gap: 14px; padding: 12px 0; color: inherit; text-decoration: none;
  border-bottom: 1px solid var(--line); }
.account:hover b { color: var(--accent); }
.account img { width: 40px; height: 40px; border-radius: 6px; }
.account b { display: block; font-weight: 500; line-height: 1.4; }
.account small { color: var(--soft); }
</style>`;
