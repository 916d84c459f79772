export * from './constants';
export { ListContainer as Container } from './ListContainer';
export { ListIcon as Icon } from './ListIcon';
export { ListItem as Item, type ListItemProps } from './ListItem';
export { ListHeader as Header, ListInfo as Info, ListSection as Section } from './ListSection';
export { ListSeparator as Separator } from './ListSeparator';
