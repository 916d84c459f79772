import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { getRoomTitle } from '@/lib/rooms';
import { store } from '@/store';

import type { KnownRoom } from './types';

/**
 * For whoever offers something to do with a room. The answer says later whether it still is the team, or the channel, that it
 * was then. Where an owner has converted it meanwhile, it tells so: what was meant for the one is not to be done to the other.
 */
export function watchKind(room: KnownRoom): () => boolean {
  const wasTeam = Boolean(room.teamMain);
  return () => {
    const isSame = Boolean(room.teamMain) === wasTeam;
    if (!isSame) {
      const name = getRoomTitle(room, store.getState().settings);
      showErrorAlert(i18n.t('Converted_meanwhile', { name }), i18n.t('Oops'));
    }
    return isSame;
  };
}
