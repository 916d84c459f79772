import { useEffect, useState } from 'react';

import i18n from '@/i18n';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';

import { useIsOffline } from './useIsOffline';
import { useOfflineText, useRestartOffer } from './useOfflineText';

type Props = { /** Why the last try brought nothing. */ failure?: string; onRetry: () => void };

/** What is there sooner needs no spinner, which would only flash. */
const SPINNER_AFTER = 200;

/** In place of what the server has not told yet, with the reason where it takes long. */
export function FirstLoad({ failure, onRetry }: Props) {
  const isOffline = useIsOffline();
  const offlineText = useOfflineText();
  const restart = useRestartOffer();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SPINNER_AFTER);
    return () => clearTimeout(timer);
  }, []);
  // The next connection loads by itself.
  if (isOffline) {
    const action = restart && i18n.t('Restart_app');
    return <Notice icon="warning" title={offlineText} action={action} onPress={restart} />;
  }
  if (!failure) return isSlow ? <LoadingIndicator /> : null;
  return <Notice icon="warning" title={failure} action={i18n.t('Try_again')} onPress={onRetry} />;
}
