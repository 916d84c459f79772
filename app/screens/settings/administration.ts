import { belongsTo, homeOf } from '@/client/credentials';
import { isGranted } from '@/lib/roles';
import { NavigationService } from '@/navigation/NavigationService';
import { links } from '@/platform/links';
import { WebPage } from '@/platform/webPage';
import type { Permissions } from '@/store/types';

/** Each opens a part of the administration. */
const PERMISSIONS = [
  'view-statistics',
  'view-room-administration',
  'view-user-administration',
  'view-privileged-setting',
];

export const canAdminister = (permissions: Permissions, roles: string[] = []) =>
  PERMISSIONS.some((permission) => isGranted(permissions[permission], roles));

export const administrationPage = (server: string) => `${server}/admin/info?layout=embedded`;

export function openAdministration(server: string) {
  if (WebPage) NavigationService.navigate('AdminPanelView');
  else void links.open(administrationPage(server));
}

/** Logs the page in with the app's session. The page may have moved on since, so the script looks where it runs. */
export function loginScript(server: string, token: string, address: string): string | undefined {
  if (!belongsTo(server, address)) return undefined;
  const { origin, folder } = homeOf(server)!;
  const isThere = `location.origin === ${JSON.stringify(origin)} && (location.pathname + '/').startsWith(${JSON.stringify(folder)})`;
  return `if (${isThere}) Meteor.loginWithToken(${JSON.stringify(token)}, function () {});`;
}
