import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { Refusal } from '@/platform/refusal';
import { useAppDispatch, useAppSelector } from '@/store';
import { requestCode } from '@/store/actions/verifyCode';

import { isMobile } from './isMobile';

const SECOND = 1000;
const RESEND_SECONDS = 59;

type Options = {
  mobile: string;
  /** The first number that the countdown shows. */
  seconds?: number;
  /** Counts from the press on, not only once the code was sent. */
  countsAtOnce?: boolean;
  onSent?: () => void;
  /** The form is sent with a code, which may be used up then: another can be asked for at once. */
  isTried?: boolean;
};

/** Asks for a code by text message and counts the time until the next one may be asked for. */
export function useSmsCode({
  mobile,
  seconds = RESEND_SECONDS,
  countsAtOnce = false,
  onSent,
  isTried,
}: Options) {
  const dispatch = useAppDispatch();
  const request = useAppSelector((state) => state.verifyCode);
  /** For a reply to this screen; other screens have theirs in the same place. */
  const isWaiting = useRef(false);
  /** The number was corrected meanwhile, and a code asked for again. Replies don't say which number they are about. */
  const isNext = useRef(false);
  /** The number that the last code was asked for. */
  const [asked, setAsked] = useState('');
  const [endsAt, setEndsAt] = useState<number>();
  const [secondsLeft, setSecondsLeft] = useState(seconds);
  // A corrected number has had no code yet.
  const isCorrected = mobile !== asked && isMobile(mobile);
  if ((isTried || isCorrected) && endsAt) setEndsAt(undefined);

  const count = useCallback(() => {
    Keyboard.dismiss();
    setSecondsLeft(seconds);
    setEndsAt(Date.now() + (seconds + 1) * SECOND);
  }, [seconds]);

  // Follows the clock: a phone that slept has lost ticks, not time.
  useEffect(() => {
    if (!endsAt) return;
    const timer = setInterval(() => {
      const left = Math.ceil((endsAt - Date.now()) / SECOND) - 1;
      if (left < 0) setEndsAt(undefined);
      else setSecondsLeft(left);
    }, SECOND);
    return () => clearInterval(timer);
  }, [endsAt]);

  const ask = (number: string) => {
    isWaiting.current = true;
    dispatch(requestCode(number));
  };

  const onReply = useEffectEvent(({ isCodeSended, sendCodeResult }: typeof request) => {
    if (isNext.current) {
      isNext.current = false;
      ask(asked);
    } else if (isCodeSended) {
      if (!countsAtOnce) count();
      onSent?.();
    } else {
      setEndsAt(undefined);
      showErrorAlert(errorText(new Refusal(sendCodeResult)) ?? '', i18n.t('Oops'));
    }
  });

  useEffect(() => {
    if (!isWaiting.current || request.isFetching) return;
    isWaiting.current = false;
    onReply(request);
  }, [request]);

  const send = () => {
    // A second code, asked for by a second press, would be refused as too early.
    if (isWaiting.current && mobile === asked) return;
    if (!isMobile(mobile)) {
      showErrorAlert('请输入手机号', i18n.t('Oops'));
      return;
    }
    setAsked(mobile);
    if (countsAtOnce) count();
    if (isWaiting.current) isNext.current = true;
    else ask(mobile);
  };

  return { secondsLeft: endsAt ? secondsLeft : undefined, send };
}
