/** What the app uses of the Web Crypto API. */
export type Subtle = Pick<
  SubtleCrypto,
  'generateKey' | 'exportKey' | 'importKey' | 'encrypt' | 'decrypt' | 'deriveBits'
>;
