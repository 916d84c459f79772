import { Avatar } from '@/screens/shared/Avatar';

import { useMessageContext } from '../MessageContext';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; size: number };

export function AuthorAvatar({ facts: { message, isOwn }, size }: Props) {
  const { navToRoomInfo } = useMessageContext();
  const { u, avatar, emoji } = message;
  if (!u) return null;
  return (
    <Avatar
      text={avatar ? '' : u.username}
      avatar={avatar ?? undefined}
      emoji={emoji ?? undefined}
      size={size}
      label={u.name || u.username}
      borderRadius={size / 9}
      onPress={navToRoomInfo && !isOwn ? () => navToRoomInfo({ t: 'd', rid: u._id }) : undefined}
    />
  );
}
