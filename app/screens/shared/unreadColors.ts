import { type ThemeName, themes } from '@/theme';

/** What a room holds of unread things; the lists are ids of thread messages. */
export type Unread = {
  unread?: number | null;
  userMentions?: number | null;
  groupMentions?: number | null;
  tunread?: string[] | null;
  tunreadUser?: string[] | null;
  tunreadGroup?: string[] | null;
};

/** Unread replies in threads count where there is nothing else. */
export const countUnread = ({ unread, tunread }: Unread): number =>
  (unread ?? 0) > 0 ? Number(unread) : (tunread?.length ?? 0);

type Kind = 'mentionMeColor' | 'mentionGroupColor' | 'tunreadColor' | 'unreadColor';

function findKind(room: Unread): Kind | undefined {
  const some = (count?: number | null, ids?: string[] | null) => (count ?? 0) > 0 || Boolean(ids?.length);
  if (!some(room.unread, room.tunread)) return undefined;
  if (some(room.userMentions, room.tunreadUser)) return 'mentionMeColor';
  if (some(room.groupMentions, room.tunreadGroup)) return 'mentionGroupColor';
  return room.tunread?.length ? 'tunreadColor' : 'unreadColor';
}

/** A counter's colours; none when nothing is unread. */
export function getUnreadStyle({ theme, ...room }: Unread & { theme: ThemeName }): {
  backgroundColor?: string;
  color?: string;
} {
  const kind = findKind(room);
  return kind ? { backgroundColor: themes[theme][kind], color: themes[theme].buttonText } : {};
}

type ThreadBadge = { subscription?: Unread | null; messageId: string; theme: ThemeName };

/** The colour that marks a thread with unread replies. */
export function getBadgeColor({ subscription, messageId, theme }: ThreadBadge): string | undefined {
  if (subscription?.tunreadUser?.includes(messageId)) return themes[theme].mentionMeColor;
  if (subscription?.tunreadGroup?.includes(messageId)) return themes[theme].mentionGroupColor;
  if (subscription?.tunread?.includes(messageId)) return themes[theme].tunreadColor;
  return undefined;
}
