import i18n from '@/i18n';

/** As many are named; of the others only the number is told. */
const NAMED = 3;

/** Says who reacted with an emoji, such as "我, zhouke 和 luoyi". */
export function nameReactors(usernames: string[], ownUsername?: string): string {
  const names = usernames
    .slice(0, NAMED)
    .map((username) => (username === ownUsername ? i18n.t('you') : username));
  const others = usernames.length - names.length;
  if (others > 0) return `${names.join(', ')} ${i18n.t('and_more')} ${others}`;
  const last = names.pop() ?? '';
  return names.length > 0 ? `${names.join(', ')} ${i18n.t('and')} ${last}` : last;
}
