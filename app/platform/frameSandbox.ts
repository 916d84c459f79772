/**
 * What a page in a frame may do: neither reach into the app around it nor lead the window elsewhere. Its storage is its
 * own, so it may have that unless it shares the app's origin.
 */
export function frameSandbox({ origin }: URL): string {
  const isForeign = origin !== window.location.origin;
  return `allow-scripts allow-forms allow-popups${isForeign ? ' allow-same-origin' : ''}`;
}
