import type { Biometrics } from './biometrics.types';

/** A page has no prompt of the device's to open. */
export const biometrics: Biometrics = {
  findKind: async () => null,
  recognise: async () => false,
};
