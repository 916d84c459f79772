/** The signs that the markdown parser tells from letters. The browser knows them by itself. */
export const P = /\p{P}/u;
export const S = /\p{S}/u;
