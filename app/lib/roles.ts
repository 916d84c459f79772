type WithRoles = { roles?: string[] | null } | null | undefined;

/** While the share window serves a server, its user's roles go first. */
export const getUserRoles = (user: WithRoles, shareUser?: WithRoles): string[] =>
  shareUser?.roles ?? user?.roles ?? [];

/**
 * Whether one of the roles held is among those that a permission is given to.
 * A permission that the server doesn't know is given to nobody.
 */
export const isGranted = (permission: string[] | undefined, roles: string[]) =>
  permission?.some((role) => roles.includes(role)) ?? false;

/** Roles held only in a room don't count here. */
export const canAutoTranslate = (
  settings: Record<string, unknown>,
  permissions: Record<string, string[] | undefined>,
  userRoles: string[],
) => Boolean(settings.AutoTranslate_Enabled) && isGranted(permissions['auto-translate'], userRoles);
