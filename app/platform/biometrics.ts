import {
  authenticateAsync,
  AuthenticationType,
  isEnrolledAsync,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';

import type { Biometrics } from './biometrics.types';

export const biometrics: Biometrics = {
  async findKind() {
    try {
      if (!(await isEnrolledAsync())) return null;
      const kinds = await supportedAuthenticationTypesAsync();
      if (kinds.includes(AuthenticationType.FACIAL_RECOGNITION)) return 'face';
      return kinds.includes(AuthenticationType.FINGERPRINT) ? 'fingerprint' : null;
    } catch {
      return null;
    }
  },

  async recognise({ prompt, cancel }) {
    try {
      const { success } = await authenticateAsync({
        promptMessage: prompt,
        cancelLabel: cancel,
        disableDeviceFallback: true,
        // Else iOS offers its own way round after a failed try.
        fallbackLabel: '',
      });
      return success;
    } catch {
      return false;
    }
  },
};
