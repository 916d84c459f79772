import { useEffect, useEffectEvent, useRef, useState } from 'react';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { signalError, signalWarning } from '@/platform/haptics';
import { biometryAuth } from '@/sync/screenLock/localAuthentication';
import { countWrongEntry, getLockedUntil, isPasscode, resetAttempts } from '@/sync/screenLock/passcode';

import { type KeypadHandle, PasscodeKeypad } from './PasscodeKeypad';
import { PasscodeLocked } from './PasscodeLocked';
import { showLastDigit } from './showLastDigit';

type Props = { hasBiometry: boolean; finishProcess: () => void };

/** Lets through whoever knows the passcode or is recognised by the device. */
export function PasscodeEnter({ hasBiometry, finishProcess }: Props) {
  const keypad = useRef<KeypadHandle>(null);
  /** Null when the user may try; not known at first. */
  const [lockedUntil, setLockedUntil] = useState<number | null>();
  const mayTry = lockedUntil === null;

  useEffect(() => {
    getLockedUntil().then(setLockedUntil, (error) => {
      logError(error);
      setLockedUntil(null);
    });
  }, []);

  const recognise = async () => {
    if (await biometryAuth(false)) finishProcess();
  };
  // By itself, each time that trying becomes possible.
  const offerBiometry = useEffectEvent(() => void (hasBiometry && recognise()));
  useEffect(() => {
    if (mayTry) offerBiometry();
  }, [mayTry]);

  const check = async (entry: string) => {
    await showLastDigit();
    try {
      if (await isPasscode(entry)) return finishProcess();
      if (await countWrongEntry()) {
        signalError();
        return setLockedUntil(await getLockedUntil());
      }
    } catch (error) {
      logError(error);
    }
    keypad.current?.wrongPasscode();
    signalWarning();
  };

  const retry = () => {
    resetAttempts().catch(logError);
    setLockedUntil(null);
  };

  if (lockedUntil) return <PasscodeLocked until={lockedUntil} onOver={retry} />;
  return (
    <PasscodeKeypad
      ref={keypad}
      title={i18n.t('Passcode_enter_title')}
      onEndProcess={check}
      onBiometryPress={hasBiometry && mayTry ? recognise : undefined}
    />
  );
}
