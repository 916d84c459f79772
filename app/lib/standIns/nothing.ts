/** Takes the place of what a library makes at its start, or for each view, and never uses here. */
export class Nothing {
  update() {}
  unmountCleanup() {}
}

export { Nothing as CSSManager, Nothing as LinkifyIt };

function doNothing() {}

export { doNothing as default, doNothing as initSvgCssSupport, doNothing as validate };
