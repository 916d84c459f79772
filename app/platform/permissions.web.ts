/*
 * Either call answers granted at once, whichever permission is named, without asking the browser.
 */
import type { Permissions } from './permissions.types';

export const permissions: Permissions = {
  check: async () => 'granted',
  request: async () => 'granted',
};
