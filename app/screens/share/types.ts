import type { SubscriptionRecord, ThreadRecord } from '@/database';
import type { RoomNaming } from '@/lib/rooms';
import type { KeptFile } from '@/platform/files.types';

export type ShareRoom = RoomNaming &
  Partial<
    Pick<SubscriptionRecord, 'archived' | 'muted' | 'ro' | 'roles' | 'blocked' | 'blocker' | 'encrypted'>
  >;

export type ShareParams = {
  rid: string;
  room: ShareRoom;
  /** The thread that the files go to, with as much of its head as is known. */
  thread?: { id: string } & Partial<Pick<ThreadRecord, 'msg' | 'attachments'>>;
  attachments: KeptFile[];
};

export type ShareAttachment = KeptFile & {
  /** Why the server would not take it. */
  refusal?: 'error-file-too-large' | 'error-invalid-file-type';
  /** A picture that there is no memory for: its kind is shown in its place. */
  isTooLargeToDraw?: boolean;
};

export const isImage = ({ type }: KeptFile) => type.includes('image');
export const isVideo = ({ type }: KeptFile) => type.includes('video');
export const isAudio = ({ type }: KeptFile) => type.includes('audio');
