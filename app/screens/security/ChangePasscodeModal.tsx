import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';
import { resetAttempts } from '@/sync/screenLock/passcode';

import { collectRequests } from './collectRequests';
import { PasscodeChoose, PasscodeEnter } from './passcode';
import { PasscodeLayer } from './PasscodeLayer';

const useRequests = collectRequests('CHANGE_PASSCODE');

/** Where the app was when last seen, also by screens that have been drawn anew since. */
const last = { place: '' };

/** Has the user choose a passcode, which they may refuse unless it is demanded. */
export function ChangePasscodeModal() {
  const [requests, clear] = useRequests();
  const isOpen = !useAppSelector(isLocked);
  const server = useAppSelector((state) => state.server.server);
  const userId = useAppSelector((state) => state.login.user.id);
  const force = requests.some((request) => request.force);
  // Else it takes the place of one that its user has forgotten. At a start the settings come only after the lock.
  const isByServer = useAppSelector((state) => state.settings.Force_Screen_Lock !== false);
  const submit = (passcode: string) => {
    clear();
    requests.forEach((request) => request.submit(passcode));
  };
  const cancel = () => {
    clear();
    requests.forEach((request) => request.cancel());
  };
  const giveUp = useEffectEvent(() => {
    // One that is demanded is over once the app is open: it was chosen in another page.
    if (!force || isOpen) cancel();
  });
  // It ends with the login and the workspace where it was asked for, and as the screen lock comes: a keyboard reaches all, and
  // whoever found the device could choose the new passcode.
  useEffect(() => {
    const place = JSON.stringify([isOpen, server, userId]);
    if (place !== last.place) giveUp();
    last.place = place;
  }, [isOpen, server, userId]);

  if (!requests.length) return null;
  return (
    <PasscodeLayer
      label={i18n.t('Passcode_choose_title')}
      onClose={force ? undefined : cancel}
      testID="change-passcode"
    >
      <Steps
        isChange={requests.some((request) => request.isChange)}
        force={force && isByServer}
        finishProcess={submit}
      />
    </PasscodeLayer>
  );
}

type StepsProps = ComponentProps<typeof PasscodeChoose> & { isChange: boolean };

/** The present passcode comes first. Biometrics don't stand in for it: they may be another's who uses the device. */
function Steps({ isChange, ...choice }: StepsProps) {
  const [isKnown, setKnown] = useState(!isChange);
  const goOn = () => {
    resetAttempts().catch(logError);
    setKnown(true);
  };
  if (isKnown) return <PasscodeChoose {...choice} />;
  return <PasscodeEnter title={i18n.t('Passcode_present_title')} finishProcess={goOn} />;
}
