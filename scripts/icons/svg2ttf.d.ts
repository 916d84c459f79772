/**
 * Types for the icon build: SVG font text in, TTF bytes out.
 */
declare module 'svg2ttf' {
  interface Options {
    /** Creation date in seconds since 1970. */
    ts?: number;
    copyright?: string;
    description?: string;
    url?: string;
  }
  export default function svg2ttf(svgFont: string, options?: Options): { buffer: Uint8Array };
}
