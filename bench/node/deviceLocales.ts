import type { GetDeviceLocales } from '@/platform/deviceLocales.types';

/** Nobody reads the texts of a measurement. */
export const getDeviceLocales: GetDeviceLocales = () => [];
