import { requireOptionalNativeModule } from 'expo';

import type { CarrierLogin } from './carrierLogin.types';

/** An operator brings the carrier's service into a build as a native module of this name; without it there is none. */
export const carrierLogin = requireOptionalNativeModule<CarrierLogin>('CarrierLogin');
