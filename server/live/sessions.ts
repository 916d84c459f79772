import type { Services } from '../domains/services';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

/** Signs a user out everywhere, or everywhere else than with one token. */
export function endSessions(
  { sockets }: Pick<Services, 'sockets'>,
  { tokens }: Workspace,
  { _id }: User,
  except?: string,
) {
  tokens.revokeAllOf(_id, except);
  for (const session of sockets.of(_id)) {
    if (session.token !== except) session.close();
  }
}
