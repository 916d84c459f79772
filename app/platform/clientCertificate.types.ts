/** Certificates by which a server recognises the device, each known by its name. */
export type ClientCertificate = {
  isAvailable: boolean;
  /** Lets the user choose one; answers its name. */
  pickCertificate(): Promise<string>;
  /** Shows it to this server from now on; without a name, none. */
  setCertificate(name: string | null, server: string): Promise<void>;
};
