export type Bytes = Uint8Array<ArrayBuffer>;

const IV_LENGTH = 16;

export const utf8ToBuffer = (text: string): Bytes => new TextEncoder().encode(text);
export const bufferToUtf8 = (bytes: BufferSource): string => new TextDecoder().decode(bytes);

export function bufferToB64(bytes: Bytes): string {
  let binary = '';
  for (const byte of bytes) binary += String.fromCharCode(byte);
  return btoa(binary);
}

/** As keys are written in JSON. */
export const bufferToB64URI = (bytes: Bytes): string =>
  bufferToB64(bytes).replace(/\+/g, '-').replace(/\//g, '_').replace(/=/g, '');

/** Takes both alphabets. */
export const b64ToBuffer = (text: string): Bytes =>
  Uint8Array.from(atob(text.replace(/-/g, '+').replace(/_/g, '/')), (char) => char.charCodeAt(0));

/** What was encrypted stands behind the random bytes that it was begun with. */
export function joinVectorData(vector: Bytes, data: Bytes): Bytes {
  const joined = new Uint8Array(vector.length + data.length);
  joined.set(vector);
  joined.set(data, vector.length);
  return joined;
}

export const splitVectorData = (bytes: Bytes): [Bytes, Bytes] => [
  bytes.slice(0, IV_LENGTH),
  bytes.slice(IV_LENGTH),
];
