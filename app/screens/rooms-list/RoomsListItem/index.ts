export { ROW_HEIGHT } from './constants';
export type { RoomItem } from './RoomItem';
export { RoomsListItem } from './RoomsListItem';
