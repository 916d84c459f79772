export { Concealable } from './Concealable';
export { FadeInView } from './FadeInView';
export { Overlay } from './Overlay';
export { Shown } from './shown';
