import { Cancelled } from '@/lib/cancelled';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import { device } from '@/platform/device';
import { Refusal } from '@/platform/refusal';
import type { User } from '@/store/types';
import type { DdpSocket } from './ddp/DdpSocket';
import { readOwnRecord } from './operations/shapes';
import { findDemand } from './secondFactor';
import type { Login, ServerCalls } from './transport';

type OwnRecord = Omit<User, 'id' | 'token'> & {
  settings?: { preferences?: { showMessageInMainThread?: boolean | null } };
};
type LoginReply = { data?: Login & { me: OwnRecord } };
type MobileLoginReply = { success?: boolean; authToken?: string };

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

type Options = { calls: ServerCalls; socket: DdpSocket };

export function createLogin({ calls, socket }: Options) {
  const { transport, secondFactor } = calls;
  const { environment } = transport;
  let latestLogin = 0;

  /** Over REST first, then on the socket with the token from there. Needs a client that is connecting. */
  async function login(credentials: Credentials, isFromWebView = false): Promise<User> {
    const ownNumber = ++latestLogin;
    const { data } = await transport.plainPost<LoginReply>('login', credentials, LIMIT);
    // A late answer must not put its user in the place of the one who logged in after all.
    if (ownNumber !== latestLogin) throw new Cancelled();
    if (!data?.authToken || !data.userId || !data.me) throw new Error('The login reply names no user');
    calls.setLogin({ userId: data.userId, authToken: data.authToken });
    await socket.login(data.authToken);
    return toUser(data, isFromWebView);
  }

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
    isFromWebView = false,
  ): Promise<User> {
    let completed = credentials;
    for (;;) {
      try {
        return await login(completed, isFromWebView);
      } catch (failure) {
        const demand = findDemand(failure);
        if (!demand) throw failure;
        const answer = await secondFactor.demand({ ...demand, method: demand.method ?? 'totp' });
        secondFactor.latest = answer;
        completed = addCode(answer.twoFactorCode);
      }
    }
  }

  return {
    login,

    /** Nobody waits for the login under way any more: its answer logs nobody in. */
    giveUpLogin() {
      latestLogin++;
      calls.setLogin(undefined);
      socket.forgetLogin(new Cancelled());
    },

    loginWithPassword(typed: PasswordCredentials): Promise<User> {
      const credentials = passwordCredentials(typed);
      const takesPlainCode = compareServerVersion(
        environment.version(),
        '3.9.0',
        methods.greaterThanOrEqualTo,
      );
      return loginWithCode(credentials, (code) => ({ ...(takesPlainCode ? typed : credentials), code }));
    },

    /** With what an external service answered. */
    loginOAuthOrSso: (credentials: Credentials, isFromWebView = true): Promise<User> =>
      loginWithCode(credentials, (code) => ({ totp: { login: credentials, code } }), isFromWebView),

    /** Answers a token to log in with. A refusal rejects with the server's reply. */
    async loginWithSMS({ mobile, code }: { mobile: string; code: string }): Promise<{ authToken: string }> {
      const reply = await transport.editionRequest<MobileLoginReply | null>({
        path: 'mobile.login',
        method: 'POST',
        body: { mobile, code },
        isFinal: true,
      });
      if (!reply?.authToken || reply.success === false) throw new Refusal(reply);
      return { authToken: reply.authToken };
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
