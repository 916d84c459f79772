import type { Announce } from './announce.types';

let region: HTMLElement | undefined;

/** Screen readers follow only what changes in an element that they already know. */
function getRegion(): HTMLElement {
  if (region) return region;
  region = document.createElement('div');
  region.setAttribute('role', 'log');
  region.style.cssText = 'position:absolute;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
  document.body.append(region);
  return region;
}

export const announce: Announce = (text) => {
  const line = document.createElement('p');
  line.textContent = text;
  getRegion().replaceChildren(line);
};
