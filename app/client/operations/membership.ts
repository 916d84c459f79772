import { BASE_API_URL } from '@/platform/buildSettings';

/** The operator's web server knows the members of the operator's own chat server, and may see their tokens only. */
export const hasMemberServices = ({ server }: { server: string }) => server === BASE_API_URL;

/** How many people of a team come at once. */
export const TEAM_PAGE = 10;
