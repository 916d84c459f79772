import { hasMemberServices } from '@/client/operations/membership';
import { operatorServer } from '@/client/operatorServer';
import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { nameServer } from '@/lib/nameServer';
import type { RouteName } from '@/navigation/types';
import { store } from '@/store';
import { deepLinkingOpen } from '@/store/actions/deepLinking';

import { goRoom } from '../rooms/goRoom';

/**
 * Opens the conversation with somebody at the operator's own server, such as its customer service. Whoever has that name
 * on another one is a stranger, so from there the way leads to the operator's, as with a link.
 */
export function contactMember(username: string, backKey: RouteName) {
  if (hasMemberServices(store.getState().server)) {
    void goRoom({ item: { username, t: 'd', search: true, backKey } });
    return;
  }
  const host = nameServer(operatorServer());
  showConfirmationAlert({
    message: i18n.t('Contact_elsewhere', { server: host }),
    confirmationText: i18n.t('Confirm'),
    onPress: () => store.dispatch(deepLinkingOpen({ host, path: `direct/${username}` })),
  });
}
