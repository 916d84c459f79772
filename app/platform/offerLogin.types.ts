/** Has the browser offer to save a login that its forms don't show, since the server chose the name. */
export type OfferLogin = (username: string, password: string) => void;
