/*
 * Draws a header button that passes the room's id to openMessageSearch when pressed; it keeps no
 * state of its own.
 */
import i18n from '@/i18n';
import * as HeaderButton from '@/ui/HeaderButton';

import { openMessageSearch } from '../openMessageSearch';

/** Leads to the search in the room's messages. */
export function SearchButton({ rid }: { rid: string }) {
  return (
    <HeaderButton.Item
      iconName="search"
      accessibilityLabel={i18n.t('Search_Messages')}
      onPress={() => openMessageSearch(rid)}
      testID="room-view-search"
    />
  );
}
