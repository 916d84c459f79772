import { backHandlers } from './backHandlers';
import { instantStore } from './instantStore';
import { isComposingKey } from './isComposingKey';
import type { System } from './system.types';

import './iPhonePage';
import './translatedPage';

const SPLASH_FADE_MS = 200;
const FIRST_RESTART_MS = 2000;

// React Native's text fields stop every key on its way to the window. Those that type nothing are let through.
window.addEventListener(
  'keydown',
  (event) => {
    const typesNothing = event.key === 'Escape' || event.ctrlKey || event.metaKey || event.altKey;
    const isInField = event.target instanceof HTMLElement && event.target.matches('input, textarea');
    if (typesNothing && isInField) event.stopPropagation = () => {};
  },
  true,
);

// Listening on the window leaves the key to whatever inside the page has its own use for it.
window.addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || isComposingKey(event) || event.defaultPrevented || event.repeat) return;
  if (backHandlers.press('escape')) event.preventDefault();
});

// React Native's links wait for the click that a browser sends only for a link with an address, and keep the key.
window.addEventListener(
  'keydown',
  (event) => {
    const { target } = event;
    if (event.key !== 'Enter' || event.repeat || !(target instanceof HTMLElement)) return;
    if (target.matches('[role="link"]:not(a[href])')) target.click();
  },
  true,
);

// Chromium has one history for all fields of a page. Taking back something in the one that has the focus would in the end
// change another, and lead the focus there: a sent message came back, and a name to search for went out as the next.
window.addEventListener(
  'beforeinput',
  (event) => {
    if (event.inputType.startsWith('history') && event.target !== document.activeElement)
      event.preventDefault();
  },
  true,
);

// A file, a link or a picture that is dropped on the page would take its place, with whatever was half done there.
const refuseDrop = (event: DragEvent) => {
  const { target, dataTransfer } = event;
  if (!dataTransfer) return;
  const isOverField = target instanceof Element && target.matches('input:read-write, textarea:read-write');
  if (isOverField && !dataTransfer.types.includes('Files')) return;
  event.preventDefault();
  dataTransfer.dropEffect = 'none';
};
window.addEventListener('dragover', refuseDrop);
window.addEventListener('drop', refuseDrop);

export const system: System = {
  exitApp: () => window.close(),

  restartApp() {
    const reload = () => window.location.reload();
    // A step in the browser's history that is still under way calls it off, as when a dialog closes with the same press. Not
    // every such step is told of, and each further try begins to load the page again: a slow line needs ever more time.
    window.addEventListener('popstate', reload);
    const tryOn = (pause: number) => {
      reload();
      setTimeout(tryOn, pause, 2 * pause);
    };
    tryOn(FIRST_RESTART_MS);
  },

  // A page can't hold the screen, only a phone's app can.
  lockToPortrait() {},

  hideSplash() {
    const splash = document.getElementById('splash');
    if (!splash) return;
    // The page's own script knows by this that the start has succeeded, and may give up the next one again.
    splash.removeAttribute('id');
    try {
      sessionStorage.removeItem('loadedAnew');
    } catch {
      // Then it has noted nothing either.
    }
    splash.style.transition = `opacity ${SPLASH_FADE_MS}ms`;
    splash.style.opacity = '0';
    splash.style.pointerEvents = 'none';
    setTimeout(() => splash.remove(), SPLASH_FADE_MS);
  },

  onBackPress: (handler) => backHandlers.add(handler),
  onEscape(close) {
    const handler = () => {
      close();
      return true;
    };
    return backHandlers.add(handler, true);
  },

  setWindowColors({ background, navigationBar, lightBar }) {
    document.body.style.backgroundColor = background;
    // Scroll bars and other parts drawn by the browser follow this.
    document.documentElement.style.colorScheme = lightBar ? 'light' : 'dark';
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', navigationBar);
  },

  setPageLanguage(tag) {
    document.documentElement.lang = tag;
    // For the page's own words, should the app fail to load.
    instantStore.set('language', tag);
  },
};
