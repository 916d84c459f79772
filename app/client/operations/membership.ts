import { isSameServer } from '@/lib/nameServer';
import { isBuiltIn, operatorServer } from '../operatorServer';

/**
 * Whether a server is the operator's own. The operator's web server knows its members and may see their tokens only, and
 * it alone may hear from the carrier whose phone this is.
 */
export const hasMemberServices = ({ server }: { server: string }) =>
  isSameServer(server, operatorServer()) || isBuiltIn(server);

/** How many people of a team come at once. */
export const TEAM_PAGE = 10;
