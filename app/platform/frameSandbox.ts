/**
 * What a page in a frame may do: neither reach into the app around it nor lead the window elsewhere. Its storage is its
 * own, so it may have that unless it shares the app's origin. Some pages need more.
 */
export function frameSandbox({ origin }: URL, ...more: string[]): string {
  const isForeign = origin !== window.location.origin;
  const allowed = ['scripts', 'forms', 'popups', ...(isForeign ? ['same-origin'] : []), ...more];
  return allowed.map((deed) => `allow-${deed}`).join(' ');
}
