/*
 * Hands out the browser's own Web Crypto, with nothing to load.
 */
import type { Subtle } from './subtle.types';

export const getSubtle = (): Subtle => crypto.subtle;
