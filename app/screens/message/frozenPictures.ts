import { useLayoutEffect, useMemo, useRef } from 'react';
import { AppState } from 'react-native';

import { randomId } from '@/lib/randomString';
import { instantStore } from '@/platform/instantStore';

// A drawing of few letters can keep a browser busy for ever, and would do so again whenever its room is opened. So each picture
// from elsewhere is noted while it may still do that: what a page left noted has ended it.

const PREFIX = 'drawing-';

/** Tells addresses apart. They themselves are nobody else's business, and a note may outlast its user's login. */
const markOf = (address: string) =>
  String(Array.from(address).reduce((sum, sign) => (Math.imul(sum, 31) + sign.codePointAt(0)!) | 0, 0));

const left = instantStore.find(PREFIX);

/** Another page that was only about to draw it has taken its note back since. */
function hasFrozenPage(address: string): boolean {
  const mark = markOf(address);
  return left.some(({ key, value }) => value === mark && instantStore.find(key).length > 0);
}

/** Whether a page has ended while it drew this picture. It is not to be drawn again. */
export const useHasFrozen = (address: string | undefined): boolean =>
  useMemo(() => address !== undefined && hasFrozenPage(address), [address]);

/**
 * Notes a picture from elsewhere while it is loaded and drawn, if there is any. Answers what to call once it is loaded or has
 * failed.
 */
export function useNoteOfDrawing(address: string | undefined): () => void {
  const endNote = useRef(() => {});
  useLayoutEffect(() => {
    // A page out of sight draws nothing, and may be ended at any time.
    if (!address || AppState.currentState === 'background') return;
    // Other pages may be drawing it too, and each has to end its own note.
    const key = PREFIX + randomId();
    const end = () => instantStore.remove(key);
    instantStore.set(key, markOf(address));
    endNote.current = end;
    const leaving = AppState.addEventListener('change', end);
    return () => {
      leaving.remove();
      end();
    };
  }, [address]);
  // What is loaded has yet to be drawn.
  return () => requestAnimationFrame(() => requestAnimationFrame(endNote.current));
}

/** For a picture from elsewhere that is drawn at once, unless a page has ended with it. */
export function useDrawing(address: string | undefined) {
  const hasFrozen = useHasFrozen(address);
  return { hasFrozen, onLoadEnd: useNoteOfDrawing(hasFrozen ? undefined : address) };
}
