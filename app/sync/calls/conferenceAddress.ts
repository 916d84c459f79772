import { encodePart } from '@/lib/encodePart';
import type { RoomNaming } from '@/lib/rooms';
import type { RootState } from '@/store';

export type CallRoom = RoomNaming & { rid: string };

type Settings = RootState['settings'];

/** Where the room's conference takes place; nothing where the server has calls switched off. */
export function conferenceAddress(
  room: CallRoom,
  settings: Settings,
  accessToken?: string,
): string | undefined {
  const { Jitsi_Enabled, Jitsi_SSL, Jitsi_Domain, Jitsi_URL_Room_Prefix, Jitsi_URL_Room_Hash, uniqueID } =
    settings;
  if (!Jitsi_Enabled || !Jitsi_Domain) return undefined;
  const name = room.t === 'd' ? room.usernames?.join(' x ') : room.name;
  const place = Jitsi_URL_Room_Hash ? `${uniqueID ?? ''}${room.rid}` : encodePart(name ?? '');
  // All rooms whose name isn't known would share one call.
  if (!place) return undefined;
  const access = accessToken ? `?jwt=${accessToken}` : '';
  return `${Jitsi_SSL ? 'https' : 'http'}://${Jitsi_Domain}/${Jitsi_URL_Room_Prefix ?? ''}${place}${access}`;
}
