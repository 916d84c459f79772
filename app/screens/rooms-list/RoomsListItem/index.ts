export { ROW_HEIGHT } from './constants';
export type { RoomActions } from './RoomAction';
export type { RoomItem } from './RoomItem';
export { RoomsListItem } from './RoomsListItem';
