/** After the first key; a word or two typed by mistake tells nobody. */
const SIGNAL_DELAY = 1100;

/** Tells others that the user types, not with every key. */
export function createTypingSignal(tell: (isTyping: boolean) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isTold = false;

  return {
    raise() {
      timer ??= setTimeout(() => {
        timer = undefined;
        isTold = true;
        tell(true);
      }, SIGNAL_DELAY);
    },
    end() {
      clearTimeout(timer);
      timer = undefined;
      if (isTold) tell(false);
      isTold = false;
    },
  };
}
