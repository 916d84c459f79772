/*
 * Settles the header's height once, at load: 44 on iOS, 56 elsewhere.
 */
import { device } from '@/platform/device';

export const headerHeight = device.isIOS ? 44 : 56;
