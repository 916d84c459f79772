import type { OfferLogin } from './offerLogin.types';

/** A phone offers it by itself. */
export const offerLogin: OfferLogin = () => {};
