import { afterComposing } from '@/platform/afterComposing';

/** Runs once the typing has paused for so many ms and no word is being composed. Answers how to call it off. */
export function afterTyping(run: () => void, pause: number): () => void {
  let stopWaiting = () => {};
  const timer = setTimeout(() => {
    stopWaiting = afterComposing(run);
  }, pause);
  return () => {
    clearTimeout(timer);
    stopWaiting();
  };
}
