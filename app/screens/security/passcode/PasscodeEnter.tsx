import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { logError } from '@/lib/log';
import { signalError, signalWarning } from '@/platform/haptics';
import { biometryAuth } from '@/sync/screenLock/localAuthentication';
import { countWrongEntry, getLockedUntil, isPasscode, resetAttempts } from '@/sync/screenLock/passcode';

import { type KeypadHandle, PasscodeKeypad } from './PasscodeKeypad';
import { PasscodeLocked } from './PasscodeLocked';
import { showLastDigit } from './showLastDigit';

type Props = {
  title: string;
  hasBiometry?: boolean;
  /** Told whether it was the device that let the user through. */
  finishProcess: (isRecognised: boolean) => void;
};

/** Lets through whoever knows the passcode or is recognised by the device. */
export function PasscodeEnter({ title, hasBiometry = false, finishProcess }: Props) {
  const keypad = useRef<KeypadHandle>(null);
  /** Null when the user may try; not known at first. */
  const [lockedUntil, setLockedUntil] = useState<number | null>();
  const mayTry = lockedUntil === null;

  useEffect(() => {
    getLockedUntil().then(setLockedUntil);
  }, []);

  const recognise = async () => {
    if (await biometryAuth(false)) finishProcess(true);
  };
  // By itself, each time that trying becomes possible.
  const offerBiometry = useEffectEvent(() => void (hasBiometry && recognise()));
  useEffect(() => {
    if (mayTry) offerBiometry();
  }, [mayTry]);

  const check = async (entry: string) => {
    await showLastDigit();
    try {
      // Another keypad, or this one before it was closed, may have used up the tries.
      const isLocked = Boolean(await getLockedUntil());
      if (!isLocked && (await isPasscode(entry))) return finishProcess(false);
      if (isLocked || (await countWrongEntry())) {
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
      title={title}
      onEndProcess={check}
      onBiometryPress={hasBiometry && mayTry ? recognise : undefined}
    />
  );
}
