import type { AreReplaced } from './pieces.types';

// A phone has all of them from the start.
export const areReplaced: AreReplaced = async () => false;
