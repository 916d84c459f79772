/** `encodeURIComponent` for names that others gave: by itself it fails for one that was cut through an emoji. */
export const encodePart = (text: string): string =>
  encodeURIComponent(text.replace(/[\ud800-\udfff]/gu, '\ufffd'));
