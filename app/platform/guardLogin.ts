import { carriesLogin, withoutLogin } from './loginInAddress';

const isField = (target: EventTarget | null) =>
  target instanceof Element && target.matches('input, textarea');

/** The browser puts together what is copied only after this: so it is done here, without the page's styles. */
function copyWithoutLogin(event: ClipboardEvent) {
  const selection = getSelection();
  if (!selection || selection.isCollapsed || event.defaultPrevented || isField(event.target)) return;
  const copied = document.createElement('div');
  for (let index = 0; index < selection.rangeCount; index++) {
    copied.append(selection.getRangeAt(index).cloneContents());
  }
  if (!carriesLogin(copied.innerHTML)) return;
  event.preventDefault();
  event.clipboardData?.setData('text/html', withoutLogin(copied.innerHTML));
  event.clipboardData?.setData('text/plain', selection.toString());
}

function dragWithoutLogin(event: DragEvent) {
  const { dataTransfer } = event;
  for (const type of dataTransfer?.types ?? []) {
    const data = dataTransfer!.getData(type);
    if (!carriesLogin(data)) continue;
    try {
      dataTransfer!.setData(type, withoutLogin(data));
    } catch {
      // Firefox lets no page change the address that it would save a picture from.
      event.preventDefault();
    }
  }
}

/** It could copy the address, or open it in a tab. Firefox offers that for a video also where something lies over it. */
function keepMenuClosed(event: MouseEvent) {
  const { target } = event;
  if (!(target instanceof Element)) return;
  const isShown = [target, ...document.querySelectorAll('video')].some(
    (element) => carriesLogin(element.getAttribute('src') ?? '') && element.parentElement?.contains(target),
  );
  if (isShown) event.preventDefault();
}

let isGuarding = false;

/** From now on, what the page shows by an address with the login in it gives that to nobody. */
export function guardLogin() {
  if (isGuarding) return;
  isGuarding = true;
  addEventListener('copy', copyWithoutLogin);
  addEventListener('dragstart', dragWithoutLogin);
  // Whoever opens a menu of the app's there does so first.
  addEventListener('contextmenu', keepMenuClosed);
}
