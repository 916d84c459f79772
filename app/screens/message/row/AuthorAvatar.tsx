/*
 * Shows the author's picture, from an avatar or emoji of the message where it has one, and nothing
 * without an author.
 */
import { Avatar } from '@/screens/shared/Avatar';

import type { RowFacts } from './types';
import { useAuthorPress } from './useAuthorPress';

type Props = { facts: RowFacts; size: number };

export function AuthorAvatar({ facts, size }: Props) {
  // Called before the early return, since hooks must run on every render.
  const onPress = useAuthorPress(facts);
  const { author } = facts;
  const { avatar, emoji } = facts.message;
  if (!author) return null;
  return (
    <Avatar
      text={avatar ? '' : author.username}
      avatar={avatar ?? undefined}
      emoji={emoji ?? undefined}
      size={size}
      label={author.name || author.username}
      borderRadius={size / 9}
      onPress={onPress}
    />
  );
}
