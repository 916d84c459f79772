import type { UseOwnMovements } from './useOwnMovements.types';

/** A phone knows by the gestures themselves. */
export const useOwnMovements: UseOwnMovements = () => {};
