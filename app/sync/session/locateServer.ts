import { isBuiltIn, keepOperatorServer, operatorServer, recallOperatorServer } from '@/client/operatorServer';
import { getServerInfo, type NewServer } from '@/client/serverCheck';
import { isSameServer } from '@/lib/nameServer';
import { pause } from '@/lib/pause';
import { BASE_API_URL } from '@/platform/buildSettings';

import { hasLogin, readNewServer } from './storedSession';

/** Nobody waits longer for the operator's server who is on the way to another one. */
const OPERATOR_LIMIT = 2500;

/** Checks a server that the user wants to enter. Where the operator's own address leads to is the operator's from then on. */
export async function locateServer(asked: NewServer) {
  const info = await getServerInfo(asked);
  if (info.success && isBuiltIn(asked.server)) await followOperator(info.goal ?? asked.server);
  return info;
}

async function followOperator(server: string) {
  // Another page may have done so.
  await recallOperatorServer();
  const former = operatorServer();
  // Whoever is logged in there would lose sight of their chats.
  if (!isSameServer(server, former) && !(await hasLogin(former))) await keepOperatorServer(server);
}

/**
 * Finds out where the operator's address leads to. Links name the server by that, also to whoever starts the app with one and
 * would be warned of it as of a stranger's.
 */
export async function locateOperator() {
  if (await hasLogin(operatorServer())) return;
  await Promise.race([locateServer(await readNewServer(BASE_API_URL)), pause(OPERATOR_LIMIT)]);
}
