export const isSecureContext: boolean = window.isSecureContext;

/** A browser tells by itself, before the page can ask. */
export const needsEncryption = (_server: string): boolean => false;
