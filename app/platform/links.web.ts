import { checkAddress, CONTACT_SCHEMES, WEB_SCHEMES } from './addressCheck';
import type { Links } from './links.types';

const ALLOWED_SCHEMES = [...WEB_SCHEMES, ...CONTACT_SCHEMES];

export const links: Links = {
  async open(url) {
    const address = checkAddress(url, ALLOWED_SCHEMES);
    if (/^http/i.test(address)) {
      // The opened page gets no hold of this one.
      window.open(address, '_blank', 'noopener');
    } else {
      // A new tab would stay behind, empty, once the mail or phone program has taken over.
      window.location.assign(address);
    }
  },

  async canOpen(url) {
    try {
      return !!checkAddress(url, ALLOWED_SCHEMES);
    } catch {
      return false;
    }
  },

  async getLaunchLink() {
    const { href, search, hash } = window.location;
    // A link may carry a login; it must not stay in the address bar and the history, nor be followed at each reload.
    if (search || hash) window.history.replaceState(window.history.state, '', '/');
    return href;
  },

  // A page that runs is handed no links: the browser opens them in a page of their own.
  onLink: () => ({ remove() {} }),
};
