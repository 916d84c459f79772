import type { StopLoading } from './stopLoading.types';

// Phones do so by themselves.
export const stopLoading: StopLoading = () => {};
