/*
 * Picks the list that fits the offer, previews of a command or suggestions, and passes on which
 * entry is active and how to choose.
 */
import { CommandPreviewList } from './CommandPreviewList';
import { MentionsList } from './MentionsList';
import type { Suggestions } from './useSuggestions';

/** Stands above the composer while there is something to choose. */
export function SuggestionStrip({ shown, choose, choosePreview }: Suggestions) {
  if (!shown) return null;
  const { offer, active } = shown;
  // Only one of the two kinds of offer has `previews`, so its presence tells them apart.
  if (!('previews' in offer)) {
    return <MentionsList suggestions={offer.suggestions} active={active} choose={choose} />;
  }
  // The preview list has a fixed height, and would stand there empty.
  if (!offer.previews.length) return null;
  return <CommandPreviewList previews={offer.previews} active={active} choose={choosePreview} />;
}
