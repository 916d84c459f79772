export const WEB_SCHEMES = ['http', 'https'];
export const CONTACT_SCHEMES = ['mailto', 'tel'];

/**
 * Answers the address without surrounding blanks, or throws unless its scheme is among the allowed ones.
 * Addresses come from messages: "javascript:" and the like must never reach the system.
 */
export function checkAddress(url: string, allowedSchemes: string[]): string {
  const address = url.trim();
  const scheme = /^([a-z][a-z0-9+.-]*):/i.exec(address)?.[1]?.toLowerCase();
  // Browsers drop control characters before they read the scheme, so an address with any is not what it seems.
  if (!scheme || !allowedSchemes.includes(scheme) || /[\u0000-\u001f\u007f]/.test(address)) {
    throw new Error(`Refused to open an address with the scheme "${scheme ?? ''}"`);
  }
  return address;
}
