/** Encrypted strings, shared by every process or page of the app. Fails like the storage below it. */
export type SecretStore = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};
