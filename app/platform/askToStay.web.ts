import type { AskToStay } from './askToStay.types';

let running = 0;
const ask = (event: BeforeUnloadEvent) => event.preventDefault();

export const askToStay: AskToStay = (work) => {
  running += 1;
  window.addEventListener('beforeunload', ask);
  const end = () => {
    running -= 1;
    // Only while it is needed: with it, browsers keep no page for the way back.
    if (!running) window.removeEventListener('beforeunload', ask);
  };
  work.then(end, end);
};
