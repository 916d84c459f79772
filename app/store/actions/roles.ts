/*
 * Builds the actions that replace the role record, set one description or drop one role.
 */
import { ROLES } from '../actionTypes';
import type { Roles } from '../types';

export const setRoles = (roles: Roles) => ({ type: ROLES.SET, roles });
/**
 * Without `desc`, the reducer stores the id as the description.
 */
export const updateRoles = (id: string, desc?: string) => ({ type: ROLES.UPDATE, payload: { id, desc } });
export const removeRoles = (id: string) => ({ type: ROLES.REMOVE, payload: { id } });
