import type { Announce, Hush } from './announce.types';

/** By then every reader has taken the text over. */
const READING_TIME = 5000;

let reading: ReturnType<typeof setTimeout> | undefined;

/** Screen readers follow only what changes in an element that they already know: it stands there from the start. */
const region = document.createElement('div');
region.setAttribute('role', 'log');
region.style.cssText = 'position:absolute;top:0;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
document.body.append(region);

export const hush: Hush = () => region.replaceChildren();

export const announce: Announce = (text) => {
  const line = document.createElement('p');
  line.textContent = text;
  region.replaceChildren(line);
  clearTimeout(reading);
  reading = setTimeout(hush, READING_TIME);
};
