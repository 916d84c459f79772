/*
 * Builds the two actions on the permission record: one replaces it whole, the other the roles of
 * one id.
 */
import { PERMISSIONS } from '../actionTypes';
import type { Permissions } from '../types';

export const setPermissions = (permissions: Permissions) => ({ type: PERMISSIONS.SET, permissions });
export const updatePermission = (id: string, roles: string[]) => ({
  type: PERMISSIONS.UPDATE,
  payload: { id, roles },
});
