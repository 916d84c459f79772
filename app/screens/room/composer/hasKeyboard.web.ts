/**
 * Asked once, as the module loads: a mouse connected later isn't noticed until the page is loaded
 * again.
 */
export const hasKeyboard: boolean = window.matchMedia('(hover: hover) and (pointer: fine)').matches;
