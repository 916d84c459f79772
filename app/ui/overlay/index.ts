export { FadeInView } from './FadeInView';
export { Overlay } from './Overlay';
