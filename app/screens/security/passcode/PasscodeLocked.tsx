import { useEffect, useEffectEvent, useState } from 'react';

import i18n from '@/i18n';

import { PasscodeFrame } from './PasscodeFrame';

const secondsTo = (time: number) => Math.floor((time - performance.now()) / 1000);

type Props = { /** By `performance.now()`. */ until: number; onOver: () => void };

/** In the place of the keypad after too many wrong entries: there is nothing to do but wait. */
export function PasscodeLocked({ until, onOver }: Props) {
  const [timeLeft, setTimeLeft] = useState(() => secondsTo(until));
  const tick = useEffectEvent(() => {
    const left = secondsTo(until);
    if (left < 1) onOver();
    else setTimeLeft(left);
  });
  useEffect(() => {
    const timer = setInterval(() => tick(), 1000);
    return () => clearInterval(timer);
  }, []);

  return (
    <PasscodeFrame
      title={i18n.t('Passcode_app_locked_title')}
      subtitle={timeLeft > 0 ? i18n.t('Passcode_app_locked_subtitle', { timeLeft }) : undefined}
    />
  );
}
