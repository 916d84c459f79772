import i18n from '@/i18n';
import { servesPage } from '@/platform/buildSettings';
import { system } from '@/platform/system';
import { useAppSelector } from '@/store';

/** Why nothing arrives, for as long as the session doesn't stand on a connection. */
export const useOfflineText = () =>
  useAppSelector(({ meteor, login }) => {
    if (meteor.isBlocked) return i18n.t('Socket_blocked');
    return i18n.t(meteor.connected && login.isServerBusy ? 'Server_busy' : 'Waiting_for_network');
  });

const restart = () => system.restartApp();

/** For a page that a new start may connect. */
export const useRestartOffer = () =>
  useAppSelector(({ meteor, server }) =>
    meteor.isBlocked && servesPage(server.server) ? restart : undefined,
  );
