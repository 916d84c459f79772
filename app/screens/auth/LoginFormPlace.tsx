import { useCallback, useEffect, useState } from 'react';

import i18n from '@/i18n';
import { useOnceConnected } from '@/screens/shared/useOnceConnected';
import { useAppSelector } from '@/store';
import { getContext } from '@/sync/context';
import { hasLoginSettings, reloadLoginSettings } from '@/sync/settings/serverSettings';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';

/** In place of a login form while the server has not told whether it offers one. One that offers none leaves it empty. */
export function LoginFormPlace() {
  const isTold = useAppSelector((state) => hasLoginSettings(state.settings));
  return isTold ? null : <MissingForm />;
}

function MissingForm() {
  const isConnected = useAppSelector((state) => state.meteor.connected);
  const [outcome, setOutcome] = useState<{ error: unknown }>();

  const load = useCallback(() => {
    const context = getContext();
    // With an answer all this is gone. A server that is still being chosen connects soon.
    if (context) void reloadLoginSettings(context).then((error) => setOutcome({ error }));
  }, []);
  useEffect(load, [load, isConnected]);
  useOnceConnected(!!outcome, load, outcome?.error);

  if (!outcome) return <LoadingIndicator />;
  const retry = () => {
    setOutcome(undefined);
    load();
  };
  return (
    <Notice
      icon="warning"
      title={i18n.t('Login_form_missing')}
      action={i18n.t('Try_again')}
      onPress={retry}
    />
  );
}
