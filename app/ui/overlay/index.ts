export { Concealable } from './Concealable';
export { FadeInView } from './FadeInView';
export { Overlay } from './Overlay';
