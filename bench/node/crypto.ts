/** What the measured code takes of the phone's module, from Node.js. */
export const getRandomValues = (values: Uint8Array<ArrayBuffer>) => crypto.getRandomValues(values);
