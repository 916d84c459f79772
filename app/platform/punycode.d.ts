/**
 * The compiler knows of this library only what is declared here.
 */
declare module 'punycode.js' {
  export function toASCII(host: string): string;
}
