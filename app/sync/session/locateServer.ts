import { isBuiltIn, keepOperatorServer, operatorServer, recallOperatorServer } from '@/client/operatorServer';
import { getServerInfo, type NewServer } from '@/client/serverCheck';
import { isSameServer } from '@/lib/nameServer';

import { hasLogin } from './storedSession';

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
