import type { Repeat } from './repeat.types';

export const repeat: Repeat = (run, milliseconds) => {
  const timer = setInterval(run, milliseconds);
  return () => clearInterval(timer);
};
