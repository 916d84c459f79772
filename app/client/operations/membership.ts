import { plainAddress } from '@/lib/nameServer';
import { BASE_API_URL } from '@/platform/buildSettings';

/**
 * Whether a server is the operator's own. The operator's web server knows its members and may see their tokens only, and
 * it alone may hear from the carrier whose phone this is. People type its address in their own way, such as with a capital.
 */
export const hasMemberServices = ({ server }: { server: string }) =>
  server === BASE_API_URL || (!!server && plainAddress(server) === plainAddress(BASE_API_URL));

/** How many people of a team come at once. */
export const TEAM_PAGE = 10;
