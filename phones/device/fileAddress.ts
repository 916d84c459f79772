export const toUri = (file: string) => `file://${file.split('/').map(encodeURIComponent).join('/')}`;

export function toPath(uri: string): string {
  if (!uri.startsWith('file:///')) throw new Error(`No address of a file: ${uri}`);
  return decodeURIComponent(new URL(uri).pathname).replace(/(.)\/$/, '$1');
}
