import { roomTypeToApiType } from '@/lib/rooms';
import type { Transport } from '../types';
import { checked, readFiles } from './shapes';
import type { Page, RoomType, ServerFile, ServerMessage, Success } from './types';

export const getMessages = (
  transport: Transport,
  roomId: string,
  t: RoomType,
  query: object,
  offset: number,
) =>
  transport.get<Page & { messages: ServerMessage[] }>(`${roomTypeToApiType(t)}.messages`, {
    roomId,
    query,
    offset,
    sort: { ts: -1 },
  });

export const getFiles = (transport: Transport, roomId: string, t: RoomType, offset: number) =>
  transport
    .get<Page & { files: ServerFile[] }>(`${roomTypeToApiType(t)}.files`, {
      roomId,
      offset,
      sort: { uploadedAt: -1 },
      fields: { name: 1, description: 1, size: 1, type: 1, uploadedAt: 1, url: 1, userId: 1 },
    })
    .then(checked({ files: readFiles }));

export const searchMessages = (transport: Transport, roomId: string, searchText: string) =>
  transport.get<Success & { messages: ServerMessage[] }>('chat.search', { roomId, searchText });
