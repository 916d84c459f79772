import type { DropClicks } from './dropClicks.types';

/** On a phone a press belongs to where it began. */
export const dropClicks: DropClicks = () => {};
