import type { ClientCertificate } from './clientCertificate.types';

/** A browser offers its own certificates, without the page's doing. */
export const clientCertificate: ClientCertificate = {
  isAvailable: false,
  async pickCertificate() {
    throw new Error('A page cannot choose a client certificate');
  },
  async setCertificate() {},
};
