import { asRecord } from '../calls/params';
import { pathOf, type Calls } from '../calls/registry';
import { refusal } from '../http/calls';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

interface Actor {
  calls: Calls;
  workspace: Workspace;
  user: User;
  /** Of the server's own address. */
  origin: string;
}

/**
 * Runs a call as another user, so that a colleague can write while only one client is open. The call is named
 * as in the log: "POST chat.sendMessage" with a record, "method spotlight" with a list of parameters.
 */
export async function actAs({ calls, workspace, user, origin }: Actor, name: string, params: unknown) {
  const caller = { workspace, user, token: workspace.tokens.issue(user._id) };
  const [verb = '', address = ''] = name.split(' ');
  if (verb === 'method') {
    return { result: await calls.runMethod(caller, address, Array.isArray(params) ? params : []) };
  }
  const given = asRecord(params);
  const entries = Object.entries(given).map(([key, value]) => [
    key,
    typeof value === 'object' ? JSON.stringify(value) : String(value),
  ]);
  const query = new URLSearchParams(verb === 'GET' ? entries : []);
  const call = { ...caller, headers: {}, origin, query, body: verb === 'GET' ? {} : given };
  const { status, body } = await calls.runRest(verb, pathOf(address), call).catch(refusal);
  const answer = asRecord(JSON.parse(String(body)));
  if (status < 400) return answer;
  throw new Error(String(answer.message ?? answer.error));
}
