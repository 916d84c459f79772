/** Whether the app may use encryption, files and the microphone. Only a browser ever refuses them. */
export const isSecureContext: boolean = true;
