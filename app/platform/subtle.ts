import type { Subtle } from './subtle.types';

/** Loaded when it is first needed: most starts of the app can do without. */
export const getSubtle = (): Subtle => require('react-native-quick-crypto').subtle;
