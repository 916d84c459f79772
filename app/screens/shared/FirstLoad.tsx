import { useEffect, useState } from 'react';

import i18n from '@/i18n';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';

import { useIsOffline } from './useIsOffline';

type Props = { /** Why the last try brought nothing. */ failure?: string; onRetry: () => void };

/** What is there sooner needs no spinner, which would only flash. */
const SPINNER_AFTER = 200;

/** In place of what the server has not told yet, with the reason where it takes long. */
export function FirstLoad({ failure, onRetry }: Props) {
  const isOffline = useIsOffline();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SPINNER_AFTER);
    return () => clearTimeout(timer);
  }, []);
  // The next connection loads by itself.
  if (isOffline) return <Notice icon="warning" title={i18n.t('Waiting_for_network')} />;
  if (!failure) return isSlow ? <LoadingIndicator /> : null;
  return <Notice icon="warning" title={failure} action={i18n.t('Try_again')} onPress={onRetry} />;
}
