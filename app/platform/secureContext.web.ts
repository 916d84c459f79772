export const isSecureContext: boolean = window.isSecureContext;
