export { HeaderButtonContainer as Container } from './HeaderButtonContainer';
export { BUTTON_HIT_SLOP, HeaderButtonItem as Item, type HeaderButtonItemProps } from './HeaderButtonItem';
export * from './commonButtons';
