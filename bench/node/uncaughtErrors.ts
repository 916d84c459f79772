import type { UncaughtErrors } from '@/platform/uncaughtErrors.types';

/** What nobody catches ends the measurement by itself. */
export const uncaughtErrors: UncaughtErrors = { listen() {} };
