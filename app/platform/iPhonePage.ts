/** What browsers on iPhones and iPads need beyond the page's own head, of which they understand only a part. */

const { userAgent, maxTouchPoints } = window.navigator;
/** iPads call themselves a Mac, which has no touch screen. */
const isOnIPhone =
  /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 0);

/** Until the page has come to rest under a finger, in milliseconds. */
const REST = 100;

/** The keyboard lies over the page there, and moves it up. So the page ends where the keyboard begins, and stays. */
function followKeyboard(view: VisualViewport) {
  const { body, documentElement } = document;
  let rest: ReturnType<typeof setTimeout>;

  /** Zooming in also makes less of the page visible, but in both directions. */
  const findZoom = () => documentElement.clientWidth / view.width;

  const scrollBack = () => {
    const isZoomed = findZoom() > 1.01;
    if (!isZoomed && view.pageTop > 0) window.scrollTo(0, 0);
  };

  const fit = () => {
    const free = Math.round(view.height * findZoom());
    const isCovered = free < documentElement.clientHeight - 1;
    const height = isCovered ? `${free}px` : '';
    if (height !== body.style.height) {
      body.style.height = height;
      body.classList.toggle('above-keyboard', isCovered);
      // The browser had moved the page to show it.
      const field: (Element & { scrollIntoViewIfNeeded?(): void }) | null = document.activeElement;
      if (isCovered) field?.scrollIntoViewIfNeeded?.();
    }
    scrollBack();
  };

  view.addEventListener('resize', fit);
  // After a turn of the device, the page itself may follow only later.
  window.addEventListener('resize', fit);
  view.addEventListener('scroll', () => {
    clearTimeout(rest);
    rest = setTimeout(scrollBack, REST);
  });
}

if (isOnIPhone) {
  // Else each tap on a field zooms in, and nothing zooms out again. Fingers may zoom all the same there.
  const viewport = document.querySelector<HTMLMetaElement>('meta[name="viewport"]');
  if (viewport) viewport.content += ', maximum-scale=1';
  if (window.visualViewport) followKeyboard(window.visualViewport);
}
