// For browser twins only. On a phone the system leads the focus.

/** Whether nothing that can be used holds the keyboard's focus. */
export const isFocusLost = () =>
  document.activeElement === document.body ||
  Boolean(document.activeElement?.closest('[inert], [aria-hidden="true"]'));

/** How long something may take to open after the key that asked for it. */
const OPENING = 2000;

/** Where a key was last used to press something. The focus may have been led on before anything opens. */
let pressed: { element: HTMLElement; at: number } | undefined;
const onPress = (event: Event) => {
  const isKey = event instanceof KeyboardEvent;
  if (isKey && !['Enter', ' ', 'ContextMenu'].includes(event.key)) return;
  pressed = isKey ? { element: event.target as HTMLElement, at: event.timeStamp } : undefined;
};
document.addEventListener('keydown', onPress, true);
document.addEventListener('pointerdown', onPress, true);

/** Whether a key, not a finger or a mouse, has asked for what shows now. */
export const isByKey = () => Boolean(pressed) && performance.now() - pressed!.at < OPENING;

/** What has opened whatever opens now, and gets the focus back from it. */
export function findOpener(): HTMLElement | null {
  return isByKey() && pressed?.element.isConnected
    ? pressed.element
    : (document.activeElement as HTMLElement | null);
}
