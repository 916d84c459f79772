/*
 * Expires each cookie that scripts can see, by setting its name with zero age.
 */
import type { Cookies } from './cookies.types';

export const cookies: Cookies = {
  async clear() {
    for (const cookie of document.cookie.split(';')) {
      const [name] = cookie.split('=');
      if (name?.trim()) document.cookie = `${name.trim()}=; Path=/; Max-Age=0`;
    }
  },
  reachesOtherSites: false,
};
