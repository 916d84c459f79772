import { formatAttachmentUrl } from '@/client/credentials';
import { encodePart } from '@/lib/encodePart';
import { compareServerVersion, methods } from '@/lib/serverVersion';

export type AvatarAddress = {
  server: string;
  serverVersion?: string | null;
  /** A user's name in direct messages, else a room's. */
  text?: string;
  type?: string;
  rid?: string;
  /** A picture of its own: a path on the server or a full address. */
  avatar?: string;
  avatarETag?: string | null;
  size?: number;
  user?: { id?: string; token?: string };
  /** The server shows pictures to logged-in users only. */
  blockUnauthenticatedAccess?: boolean;
};

export function avatarURL({
  server,
  serverVersion,
  text = '',
  type = 'd',
  rid,
  avatar,
  avatarETag,
  size = 25,
  user,
  blockUnauthenticatedAccess,
}: AvatarAddress): string {
  if (avatar?.startsWith('http')) return avatar;

  const path = () => {
    if (avatar) return avatar.replace(/^\/+/, '').replaceAll('#', '%23');
    if (type === 'd') return `avatar/${encodePart(text)}`;
    const isOldServer = compareServerVersion(serverVersion, '3.6.0', methods.lowerThan);
    if (rid && !isOldServer) return `avatar/room/${encodePart(rid)}`;
    return `avatar/@${encodePart(text)}`;
  };
  const tag = avatarETag ? `&etag=${encodePart(avatarETag)}` : '';
  const address = `${server}/${path()}`;
  const login = blockUnauthenticatedAccess ? user : undefined;
  return formatAttachmentUrl(
    `${address}${address.includes('?') ? '&' : '?'}format=png&size=${size}${tag}`,
    login?.id,
    login?.token,
    server,
  );
}
