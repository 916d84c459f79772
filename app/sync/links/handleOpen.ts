import { call, delay, put, race, select, take } from 'typed-redux-saga';

import { hasMemberServices } from '@/client/operations/membership';
import { operatorServer } from '@/client/operatorServer';
import { DatabaseManager } from '@/database';
import i18n from '@/i18n';
import { askFirst } from '@/lib/alert';
import { logError } from '@/lib/log';
import { nameServer, plainAddress } from '@/lib/nameServer';
import {
  appStart,
  ROOT_INSIDE,
  ROOT_LOADING,
  ROOT_NEW_SERVER,
  ROOT_OUTSIDE,
  ROOT_SET_USERNAME,
} from '@/store/actions/app';
import { inviteLinksRequest, inviteLinksSetToken } from '@/store/actions/inviteLinks';
import { loginRequest } from '@/store/actions/login';
import { selectServerRequest, serverFinishAdd } from '@/store/actions/server';
import { APP, LOGIN, SERVER } from '@/store/actionTypes';
import type { RootState } from '@/store/rootReducer';
import type { LinkParams } from '@/store/types';

import { callJitsi } from '../calls/callJitsi';
import { hasEndedMeanwhile, tellEnd } from '../calls/endedCall';
import { isAnnounced } from '../calls/isAnnounced';
import { leaveCall } from '../calls/leaveCall';
import { offerCall } from '../calls/offerCall';
import { getContext, isCurrent, type ServerContext } from '../context';
import { localAuthenticate } from '../screenLock/localAuthentication';
import { isBeingLeft } from '../session/forgetServer';
import { leavesServer } from '../session/leavesServer';
import { locateOperator, locateServer } from '../session/locateServer';
import { offerServer } from '../session/offerServer';
import { openApp } from '../session/openApp';
import {
  findServerRecord,
  findServerWithUser,
  readNewServer,
  readStoredUser,
  readUserId,
} from '../session/storedSession';
import { logIn, wantLogin } from '../session/wantedLogin';
import { watchScreen } from '../watchScreen';
import { canOpenRoom, findOwnRoom } from './canOpenRoom';
import { fallbackNavigation } from './fallbackNavigation';
import { finishSignIn } from './finishSignIn';
import { showRoom, watchUser } from './showRoom';

const INVITE = 'invite/';
/** How long an unknown server may take to answer: at the start, the user sees nothing until then. */
const ANSWER_LIMIT = 5000;
/** How long a pressed notification speaks for the user. When the connection comes back later, they are at something else. */
const PRESS_LIFE = 30_000;

const ADDRESS = /^https?:\/\/[^\s/?#@:]+(:\d+)?(\/[^\s?#@]*)?$/;

const selectAll = (state: RootState) => state;

/** The address under which the app knows a link's server; nothing when it can't be one. */
async function findAddress(host: string): Promise<string | undefined> {
  let address = host.trim();
  if (address.startsWith('http')) address = address.replace('http://', 'https://');
  else address = `${address.startsWith('localhost') ? 'http' : 'https'}://${address}`;
  const plain = ADDRESS.test(address) && plainAddress(address);
  if (!plain) return undefined;
  return findKnown(plain);
}

/** A server's address may be stored as somebody typed it, and the operator's under where it leads to. */
async function findKnown(plain: string): Promise<string> {
  const isOperators = hasMemberServices({ server: plain });
  const known = await DatabaseManager.servers.get('servers').query().fetchIds();
  const same = [operatorServer(), ...known].filter((server) =>
    isOperators ? hasMemberServices({ server }) : plainAddress(server) === plain,
  );
  for (const server of same) if (await readUserId(server)) return server;
  return same[0] ?? plain;
}

/** The links of a conference don't name the server, but hold its id. */
async function findCallServer(path = ''): Promise<string | undefined> {
  const servers = await DatabaseManager.servers.get('servers').query().fetch();
  const named = servers.filter(({ uniqueID }) => uniqueID && path.includes(uniqueID));
  // Any other server may have taken an id that stands in the links of the operator's.
  return (named.find(({ id }) => id === operatorServer()) ?? named[0])?.id;
}

/** Whether the user is logged in on a server, or will be in a moment: its login form is left to end by itself. */
function* isLoggedIn(host: string) {
  const isAtForm = yield* select(({ app, login }: RootState) =>
    Boolean(login.isFetching && (app.root === ROOT_OUTSIDE || app.root === ROOT_NEW_SERVER)),
  );
  if (isAtForm && getContext()?.server === host)
    yield* race([take([LOGIN.SUCCESS, LOGIN.FAILURE, LOGIN.CANCEL]), take(leavesServer)]);
  const { login } = yield* select(selectAll);
  // The session may be stored only after that.
  if (login.isAuthenticated && getContext()?.server === host) return true;
  return Boolean(yield* call(readStoredUser, host));
}

/** Goes to a server on which the user is logged in. Answers nothing when that comes to nothing. */
function* enterServer(host: string) {
  const { app, server } = yield* select(selectAll);
  if (server.server === host && getContext()?.server === host) {
    if (server.adding) yield* put(serverFinishAdd());
    if (app.root !== ROOT_INSIDE) {
      // Its lock is not asked for while another server is being added.
      yield* call(localAuthenticate, host);
      yield* openApp(ROOT_INSIDE);
    }
  } else {
    const record = yield* call(findServerRecord, host);
    // No screen may show the rooms of one server with the data of another.
    if (app.root) yield* put(appStart({ root: ROOT_LOADING }));
    yield* put(selectServerRequest(host, record?.version, true, true));
    yield* take(APP.START);
  }
  const context = getContext();
  return context?.server === host ? context : undefined;
}

/** Answers whether the user is logged in on the server at last, or has left it. */
function* waitForLogin(context: ServerContext) {
  const { login } = yield* select(selectAll);
  if (!login.isAuthenticated) yield* race([take(LOGIN.SUCCESS), take(leavesServer)]);
  return isCurrent(context);
}

/** Opens what a link names on the server at hand. */
function* navigateToRoom(context: ServerContext, params: LinkParams, isNotification: boolean) {
  const begin = Date.now();
  const { rid, path, messageId, isCall } = params;
  const own = yield* call(findOwnRoom, context, params);
  if (own) yield* showRoom(context, own, messageId);
  if ((own && !isCall) || (!rid && !path)) return;
  const isAtOwn = watchScreen();

  if (!(yield* waitForLogin(context))) return;
  if (path?.startsWith(INVITE) && !rid) {
    yield* put(inviteLinksRequest(path.slice(INVITE.length)));
    return;
  }
  const hasGoneOn = watchUser();
  const room = own ?? (yield* call(canOpenRoom, context, params));
  if (!room?.rid || !isCurrent(context)) return;
  if (!own) {
    if (hasGoneOn()) return;
    yield* showRoom(context, room, messageId);
  }
  if (!isCall) return;
  // Nobody is to be called, or asked to, over something else.
  const isThere = own ? isAtOwn : watchScreen();
  const isKnown = isNotification && (yield* call(isAnnounced, context, room.rid, messageId));
  const isOver = isKnown && (yield* call(hasEndedMeanwhile, context, room.rid));
  if (!isThere()) return;
  if (isOver) return tellEnd();
  const isAgreed = isKnown && Date.now() - begin < PRESS_LIFE;
  yield* call(isAgreed ? callJitsi : offerCall, context, { ...room, rid: room.rid });
}

/** Whether the screens of a logged-out user lead to the server by themselves, or have done so already. */
function* isNext(host: string) {
  const { app, server } = yield* select(selectAll);
  // Whoever is choosing a name there is about to be inside.
  if (app.root === ROOT_SET_USERNAME && getContext()?.server === host) return true;
  if (host !== operatorServer() || (yield* call(findServerWithUser))) return false;
  return !app.root || (app.root === ROOT_OUTSIDE && (!server.server || server.server === host));
}

/** Answers where an address leads to, if there is a server. */
async function findServer(host: string) {
  const isKnown = hasMemberServices({ server: host });
  const [info] = await Promise.all([
    locateServer(await readNewServer(host)),
    isKnown ? undefined : locateOperator().catch(logError),
  ]);
  return info.success ? findKnown(plainAddress(info.goal ?? host)) : undefined;
}

function* reachServer(host: string) {
  const { server } = yield* race({ server: call(findServer, host), late: delay(ANSWER_LIMIT) });
  return server;
}

/** Else whoever sends a link could have the user write from an account that isn't theirs. */
const askToLogIn = (host: string) =>
  askFirst({
    title: i18n.t('Login'),
    message: i18n.t('Login_by_link', { server: nameServer(host) }),
    confirmationText: i18n.t('Login'),
  });

function* addServer(host: string, params: LinkParams) {
  const { token, path } = params;
  if (!token && path?.startsWith(INVITE)) {
    yield* put(inviteLinksSetToken(path.slice(INVITE.length), host));
  }
  const isAtHand = yield* isNext(host);
  if (isAtHand) yield* fallbackNavigation();
  else yield* offerServer(host);
  if (!token) return;

  const { server } = yield* select(selectAll);
  // The login screens of the very server may be open already.
  if (!isAtHand || !server.connected) yield* take(SERVER.SELECT_SUCCESS);
  const context = getContext();
  if (context?.server !== host) return;
  const isAgreed = yield* call(askToLogIn, host);
  const { login } = yield* select(selectAll);
  // The token is for this server alone, and for nobody who got in behind the question.
  if (!isAgreed || !isCurrent(context) || login.isAuthenticated) return;
  logIn(wantLogin(), loginRequest({ resume: token }));
  // Whoever logs in by another way may be somebody else.
  const { isInside } = yield* race({
    isInside: take(LOGIN.SUCCESS),
    isOver: take([LOGIN.FAILURE, LOGIN.CANCEL, LOGIN.REQUEST, LOGIN.REGISTER_REQUEST]),
  });
  if (isInside) yield* navigateToRoom(context, params, false);
}

/** Brings the server of a link into use, and opens there what the link names. */
export function* handleOpen(params: LinkParams, isNotification: boolean) {
  if (params.type === 'oauth') {
    yield* fallbackNavigation();
    yield* finishSignIn(params);
    return;
  }
  let host = params.host
    ? yield* call(findAddress, params.host)
    : params.isCall && (yield* call(findCallServer, params.path));
  if (!host || isBeingLeft(host)) {
    yield* fallbackNavigation();
    return;
  }
  if (!(yield* call(leaveCall, params))) return;
  let isInside = yield* isLoggedIn(host);
  const reached = isInside ? undefined : yield* reachServer(host);
  host = reached ?? host;
  // Who has logged in meanwhile would be led out of their rooms.
  isInside ||= yield* isLoggedIn(host);
  if (isInside) {
    const context = yield* enterServer(host);
    if (context) yield* navigateToRoom(context, params, isNotification);
  } else if (reached) {
    yield* addServer(host, params);
  } else {
    yield* fallbackNavigation();
  }
}
