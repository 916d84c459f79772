/*
 * Uses one keypad for both rounds, with the remembered first entry telling which round it is. A
 * second entry that is alike goes to finishProcess, and a different one starts over from the first
 * round.
 */
import { useRef, useState } from 'react';

import i18n, { type TextKey } from '@/i18n';
import { signalError } from '@/platform/haptics';

import { type KeypadHandle, PasscodeKeypad } from './PasscodeKeypad';
import { showLastDigit } from './showLastDigit';

type Props = {
  /** The server demands the passcode. */
  force: boolean;
  finishProcess: (passcode: string) => void;
};

/** Takes a new passcode once it was typed twice alike. */
export function PasscodeChoose({ force, finishProcess }: Props) {
  const keypad = useRef<KeypadHandle>(null);
  const [chosen, setChosen] = useState<string>();
  const [hasFailed, setFailed] = useState(false);

  // After 111111 and then 222222, nothing is remembered any more: the next entry counts as a first
  // one and isn't compared with either.
  const take = async (passcode: string) => {
    if (passcode === chosen) return finishProcess(passcode);
    await showLastDigit();
    keypad.current?.clearPasscode();
    setChosen(chosen ? undefined : passcode);
    // Still the value from before setChosen, so this ends the first round, and what follows is for
    // a mismatch.
    if (!chosen) return;
    setFailed(true);
    keypad.current?.shake();
    signalError();
  };

  // After a mismatch the error takes the place of the server's demand for good.
  const remark: TextKey | undefined = hasFailed
    ? 'Passcode_choose_error'
    : force
      ? 'Passcode_choose_force_set'
      : undefined;
  return (
    <PasscodeKeypad
      ref={keypad}
      title={i18n.t(chosen ? 'Passcode_choose_confirm_title' : 'Passcode_choose_title')}
      subtitle={!chosen && remark ? i18n.t(remark) : undefined}
      onEndProcess={take}
    />
  );
}
