import { BASE_API_URL } from '@/platform/buildSettings';

/**
 * Whether a server is the operator's own. The operator's web server knows its members and may see their tokens only, and
 * it alone may hear from the carrier whose phone this is.
 */
export const hasMemberServices = ({ server }: { server: string }) => server === BASE_API_URL;

/** How many people of a team come at once. */
export const TEAM_PAGE = 10;
