import type { AskToStay } from './askToStay.types';

// A phone lets an app that is left finish what takes a moment.
export const askToStay: AskToStay = () => {};
