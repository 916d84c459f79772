/*
 * Puts together the picker's pages in a fixed order: frequently used, the general ones, then the
 * server's own. Pages without emojis are dropped, so a page's index depends on what there is: with
 * nothing used yet, the first general page moves from 1 to 0.
 */
import { type EmojiCategoryName, listEmojis } from '@/screens/message/emoji';
import type { CustomEmojis } from '@/store/types';

import type { EmojiChoice } from './frequentEmojis';

export type Category = { name: string; label: string; emojis: EmojiChoice[] };

const GENERAL: [EmojiCategoryName, string][] = [
  ['people', '😃'],
  ['nature', '🐶'],
  ['food', '🍔'],
  ['activity', '⚽'],
  ['travel', '🚌'],
  ['objects', '💡'],
  ['symbols', '💛'],
  ['flags', '🏁'],
];

/**
 * Filled by the first call and shared by later ones, so callers must not change these arrays.
 */
let general: Category[] | undefined;

const readGeneral = () =>
  GENERAL.map(([name, label]) => ({
    name,
    label,
    emojis: listEmojis(name).map((content) => ({ content, isCustom: false })),
  }));

/** The pages of the picker. What has nothing to show has no page. */
export function findCategories(frequent: EmojiChoice[], customEmojis: CustomEmojis): Category[] {
  general ??= readGeneral();
  const custom = Object.entries(customEmojis)
    // The others are further names of the same pictures.
    .filter(([key, { name }]) => key === name)
    .map(([content, { extension }]) => ({ content, extension, isCustom: true }));
  return [
    { name: 'frequentlyUsed', label: '🕒', emojis: frequent },
    ...general,
    { name: 'custom', label: '🧩', emojis: custom },
  ].filter(({ emojis }) => emojis.length > 0);
}
