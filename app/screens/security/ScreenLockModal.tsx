import { useEffect } from 'react';

import i18n from '@/i18n';
import { useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';

import { collectRequests } from './collectRequests';
import { PasscodeEnter } from './passcode';
import { PasscodeLayer } from './PasscodeLayer';

const useRequests = collectRequests('LOCAL_AUTHENTICATE');

/** Stands over the app until the user has shown who they are. */
export function ScreenLockModal() {
  const [requests, clear] = useRequests();
  // The user may pass the lock in another page of the app.
  const isOpen = !useAppSelector(isLocked);
  useEffect(() => {
    if (isOpen) clear();
  }, [isOpen, clear]);
  if (!requests.length) return null;

  const open = (isRecognised: boolean) => {
    clear();
    requests.forEach(({ submit }) => submit(isRecognised));
  };
  return (
    <PasscodeLayer label={i18n.t('Passcode_enter_title')} testID="screen-lock">
      <PasscodeEnter
        title={i18n.t('Passcode_enter_title')}
        hasBiometry={requests.at(-1)!.hasBiometry}
        finishProcess={open}
      />
    </PasscodeLayer>
  );
}
