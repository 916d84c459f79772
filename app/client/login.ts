import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import { device } from '@/platform/device';
import { Refusal } from '@/platform/refusal';
import type { User } from '@/store/types';
import type { DdpSocket } from './ddp/DdpSocket';
import { onePassResister } from './operations/edition';
import { readOwnRecord } from './operations/shapes';
import { restAddress } from './rest';
import { findDemand } from './secondFactor';
import type { Login, ServerCalls } from './transport';

type OwnRecord = Omit<User, 'id' | 'token'> & {
  settings?: { preferences?: { showMessageInMainThread?: boolean | null } };
};
type LoginReply = { data?: Login & { me: OwnRecord } };
type MobileLoginReply = { success?: boolean; userId?: string; authToken?: string };

type PasswordCredentials = { user: string; password: string };
type Credentials = Record<string, unknown>;

function toUser({ userId, authToken, me }: Login & { me: OwnRecord }, isFromWebView: boolean): User {
  const own = readOwnRecord(me) ?? {};
  return {
    id: userId,
    token: authToken,
    username: own.username,
    name: own.name,
    language: own.language,
    status: own.status,
    statusText: own.statusText,
    customFields: own.customFields,
    statusLivechat: own.statusLivechat,
    emails: own.emails,
    roles: own.roles,
    avatarETag: own.avatarETag,
    isFromWebView,
    showMessageInMainThread: me.settings?.preferences?.showMessageInMainThread ?? true,
  };
}

/** Somebody waits for it, or the app is of no use without it. */
const LIMIT = 20_000;

type Options = {
  calls: ServerCalls;
  socket: DdpSocket;
  /** Hears the name that a login was typed with. The server tells the account's own only at the end. */
  onNamed(name: string | undefined): void;
};

export function createLogin({ calls, socket, onNamed }: Options) {
  const { transport, secondFactor } = calls;
  const { environment } = transport;
  let latest = new AbortController();
  /** The session that the login under way has got, until it lets its user in. */
  let opened: Login | undefined;
  /** The session that a code was exchanged for, until somebody is let in, with it or without. */
  let exchanged: Partial<Login> | undefined;

  /** There is one login at a time. The one under way ends, with the question for its code; the answer tells when this one does. */
  function begin(name?: string): AbortSignal {
    latest.abort();
    latest = new AbortController();
    opened = undefined;
    onNamed(name);
    return latest.signal;
  }

  /** Else it would stay on the server, used by nobody. */
  function endSession({ userId, authToken }: Partial<Login> = {}) {
    // Whoever has logged in since may have got the same one.
    if (!userId || !authToken || authToken === calls.login?.authToken) return;
    const headers = { 'X-User-Id': userId, 'X-Auth-Token': authToken };
    calls.fetch(restAddress(transport.server, 'logout'), { method: 'POST', headers }).catch(logError);
  }

  /** A late answer must not put its user in the place of the one who logged in after all. */
  function refuseLate(ended: AbortSignal, late?: Partial<Login>) {
    if (!ended.aborted) return;
    endSession(late);
    throw new Cancelled();
  }

  /** A token mostly stands for a session that was there before, and may be in use elsewhere. */
  async function enter(
    credentials: Credentials,
    isFromWebView: boolean,
    ended: AbortSignal,
    isNew = !('resume' in credentials),
  ): Promise<User> {
    const { data } = await transport.plainPost<LoginReply>('login', credentials, LIMIT);
    refuseLate(ended, isNew ? data : undefined);
    if (!data?.authToken || !data.userId || !data.me) throw new Error('The login reply names no user');
    if (isNew) opened = data;
    calls.setLogin({ userId: data.userId, authToken: data.authToken });
    endSession(exchanged);
    exchanged = undefined;
    await socket.login(data.authToken);
    return toUser(data, isFromWebView);
  }

  /** Over REST first, then on the socket with the token from there. Needs a client that is connecting. */
  const login = (credentials: Credentials, isFromWebView = false) =>
    enter(credentials, isFromWebView, begin());

  function passwordCredentials({ user, password }: PasswordCredentials): Credentials {
    const settings = environment.settings();
    if (settings.LDAP_Enable) return { username: user, ldapPass: password, ldap: true, ldapOptions: {} };
    if (settings.CROWD_Enable) return { username: user, crowdPassword: password, crowd: true };
    return { user, password };
  }

  /** Logs in, with a second factor where the server asks for one; `addCode` puts it among the credentials. */
  async function loginWithCode(
    credentials: Credentials,
    addCode: (code: string) => Credentials,
    ended: AbortSignal,
    isFromWebView = false,
  ): Promise<User> {
    let completed = credentials;
    for (;;) {
      try {
        return await enter(completed, isFromWebView, ended);
      } catch (failure) {
        refuseLate(ended);
        // It has done what it can, and says nothing for whoever logs in next.
        secondFactor.latest = undefined;
        const demand = findDemand(failure);
        if (!demand) throw failure;
        const answer = await secondFactor.demand({ ...demand, method: demand.method ?? 'totp' }, ended);
        secondFactor.latest = answer;
        completed = addCode(answer.twoFactorCode);
      }
    }
  }

  return {
    login,

    /** Whose calls these are. */
    getLogin: () => calls.login,
    /** For REST calls with a login that was stored, without a connection. */
    takeLogin: (stored: Login) => calls.setLogin(stored),

    /** Nobody waits for the login under way any more: its answer logs nobody in. */
    giveUpLogin() {
      const unused = opened;
      begin();
      secondFactor.latest = undefined;
      calls.setLogin(undefined);
      socket.forgetLogin(new Cancelled());
      endSession(unused);
    },

    loginWithPassword(typed: PasswordCredentials): Promise<User> {
      const credentials = passwordCredentials(typed);
      const takesPlainCode = compareServerVersion(
        environment.version(),
        '3.9.0',
        methods.greaterThanOrEqualTo,
      );
      const addCode = (code: string) => ({ ...(takesPlainCode ? typed : credentials), code });
      return loginWithCode(credentials, addCode, begin(typed.user));
    },

    /** With what an external service answered. */
    loginOAuthOrSso: (credentials: Credentials, isFromWebView = true): Promise<User> =>
      loginWithCode(credentials, (code) => ({ totp: { login: credentials, code } }), begin(), isFromWebView),

    /** Answers a token to log in with. A refusal rejects with the server's reply. */
    async loginWithSMS({ mobile, code }: { mobile: string; code: string }): Promise<{ authToken: string }> {
      const ended = begin();
      const reply = await transport.editionRequest<MobileLoginReply | null>({
        path: 'mobile.login',
        method: 'POST',
        body: { mobile, code },
        isFinal: true,
      });
      refuseLate(ended, reply ?? undefined);
      if (!reply?.authToken || reply.success === false) throw new Refusal(reply);
      exchanged = reply;
      return { authToken: reply.authToken };
    },

    /** With the word of the carrier whose number the phone has. */
    async loginWithNumber(token: string): Promise<User> {
      const ended = begin();
      const { me, authToken } = await onePassResister(transport, { token });
      refuseLate(ended, { userId: me?._id, authToken });
      return enter({ resume: authToken }, false, ended, true);
    },

    /** The user has left the server: calls that want an answer, now or later, are called off. */
    stopAsking() {
      latest.abort();
      secondFactor.stopAsking();
    },

    /** Ends the session on the server, and the connection with it. */
    async logout(): Promise<void> {
      socket.stop();
      if (!calls.login) return;
      await transport.plainPost('logout');
      calls.setLogin(undefined);
    },

    async registerPushToken(deviceToken?: string): Promise<void> {
      if (!deviceToken) return;
      const type = device.isIOS ? 'apn' : 'gcm';
      const registration = { value: deviceToken, type, appName: device.getBundleId };
      await transport.post('push.token', registration);
    },

    async removePushToken(deviceToken?: string): Promise<void> {
      if (deviceToken) await transport.del('push.token', { token: deviceToken });
    },
  };
}
