import { Avatar } from '@/screens/shared/Avatar';

import { useMessageContext } from '../MessageContext';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; size: number };

export function AuthorAvatar({ facts: { message, author, isOwn }, size }: Props) {
  const { navToRoomInfo } = useMessageContext();
  const { avatar, emoji } = message;
  if (!author) return null;
  return (
    <Avatar
      text={avatar ? '' : author.username}
      avatar={avatar ?? undefined}
      emoji={emoji ?? undefined}
      size={size}
      label={author.name || author.username}
      borderRadius={size / 9}
      onPress={navToRoomInfo && !isOwn ? () => navToRoomInfo({ t: 'd', rid: author._id }) : undefined}
    />
  );
}
