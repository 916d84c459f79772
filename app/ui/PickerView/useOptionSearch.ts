import { useCallback, useEffect, useRef, useState } from 'react';

import { debounce } from '@/lib/debounce';
import { afterComposing } from '@/platform/afterComposing';

const QUIET = 300;

export type Search<Option> = (text: string) => Promise<Option[]>;

/**
 * Options that a search narrows. The first letter of a burst is searched at once, the text it ends on
 * after a moment of quiet; the answer to an older text never replaces that to a newer one.
 */
export function useOptionSearch<Option>(initial: Option[], search?: Search<Option>) {
  const [options, setOptions] = useState(initial);
  const session = useRef<{ change(text: string): void }>(undefined);

  useEffect(() => {
    if (!search) return;
    let latest: { text: string } | undefined;

    const run = async (text: string) => {
      if (latest?.text === text) return;
      const asked = { text };
      latest = asked;
      try {
        const found = await search(text);
        if (latest === asked) setOptions(found);
      } catch {
        // The options stay as they are; the same text may be tried again.
        if (latest === asked) latest = undefined;
      }
    };
    let stopWaiting = () => {};
    const ask = (text: string) => {
      stopWaiting = afterComposing(() => void run(text));
    };
    const atOnce = debounce(ask, QUIET, true);
    const afterQuiet = debounce(ask, QUIET);

    session.current = {
      change(text) {
        stopWaiting();
        atOnce(text);
        afterQuiet(text);
      },
    };
    return () => {
      latest = undefined;
      stopWaiting();
      atOnce.stop();
      afterQuiet.stop();
    };
  }, [search]);

  const onChangeText = useCallback((text: string) => session.current?.change(text), []);

  return { options, onChangeText };
}
