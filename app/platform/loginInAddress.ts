/**
 * Views send no login headers, so the login travels in the address, under these names. Who may get one is for
 * `client/credentials` to say.
 */
export const loginQuery = (userId: string, token: string): string =>
  `zn_uid=${encodeURIComponent(userId)}&zn_token=${encodeURIComponent(token)}`;

export const carriesLogin = (text: string): boolean => /\bzn_token=/.test(text);

/** Of an address, or of a text or HTML that holds some. */
export const withoutLogin = (text: string): string =>
  text.replace(/(?:\?|&(?:amp;)?)zn_(?:uid|token)=[^&#\s"'<>]*/g, '');
