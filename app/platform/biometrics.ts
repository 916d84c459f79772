import {
  authenticateAsync,
  AuthenticationType,
  isEnrolledAsync,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';
import { AppState } from 'react-native';

import type { Biometrics } from './biometrics.types';

/** Asked in the background, Android shows no question, never answers, and refuses all later ones. */
async function waitForFront() {
  // Under a question of iOS the app is "inactive", which is no reason to wait.
  if (AppState.currentState !== 'background') return;
  await new Promise<void>((resolve) => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state !== 'active') return;
      subscription.remove();
      resolve();
    });
  });
}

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
    await waitForFront();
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
