export type BiometricKind = 'face' | 'fingerprint';

/** The device's own way to recognise its user. */
export type Biometrics = {
  /** What the user has set up on the device; the face where there are both, null where there is nothing to use. */
  findKind(): Promise<BiometricKind | null>;
  /** Opens the system's prompt, without its way round by the device's own code. Answers whether it was the user. */
  recognise(texts: { prompt: string; cancel: string }): Promise<boolean>;
};
