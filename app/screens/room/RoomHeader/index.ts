export { RoomHeader, type RoomHeaderProps } from './RoomHeader';
export { roomHeaderOptions } from './roomHeaderOptions';
