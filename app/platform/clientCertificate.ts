import { requireOptionalNativeModule } from 'expo';

import type { ClientCertificate } from './clientCertificate.types';

/** An operator whose servers ask for certificates brings this native module into the build. */
const native = requireOptionalNativeModule<Omit<ClientCertificate, 'isAvailable'>>('SSLPinning');

export const clientCertificate: ClientCertificate = {
  isAvailable: native !== null,

  async pickCertificate() {
    if (!native) throw new Error('This build has no client certificates');
    return native.pickCertificate();
  },

  async setCertificate(name, server) {
    await native?.setCertificate(name, server);
  },
};
