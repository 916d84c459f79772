import { useEffect, useRef, useState } from 'react';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { carrierLogin } from '@/platform/carrierLogin';
import type { CarrierLogin, CarrierLoginEvent } from '@/platform/carrierLogin.types';
import { useAppSelector } from '@/store';
import { registerRequest } from '@/store/actions/login';
import { logIn, wantLogin } from '@/sync/session/wantedLogin';

import { askPermission } from './askPermission';
import { ALREADY_RUNNING, DECLINED, getErrCode, NUMBER_FETCHED, READY, TOKEN } from './carrierCodes';
import { carrierPage } from './carrierPage';
import { useIsOtherServer } from './OtherServer';
import { useOwnLogin } from './useOwnLogin';

export const STEP_TIMEOUT = 5000;
/** How long the chat server may take before the user can try again. */
const EXCHANGE_TIMEOUT = 5000;
/** Codes up to this one are no outcomes. */
const LAST_NOTICE = 1000;

export const UNSUPPORTED = '您的设备不支持一键登录';
const PHONE_STATE = {
  unavailable: UNSUPPORTED,
  refused: '您已经拒绝授权，您将无法使用一键登录功能',
  blocked: '您已经禁用APP读写手机状态和身份权限,一键登录功能将受限',
};

const tell = (text: string) => showErrorAlert(`${text}\n请再试一次或切换其它注册方式`, i18n.t('Oops'));

/** Answers whether the carrier's page is open; its outcome comes as an event. */
export async function openCarrierPage(service: CarrierLogin, page = carrierPage): Promise<boolean> {
  service.configure(page);
  let { code } = await service.initialise(STEP_TIMEOUT);
  if (code === READY) {
    service.clearPreLoginCache();
    ({ code } = await service.preLogin(STEP_TIMEOUT));
    if (code === NUMBER_FETCHED) {
      service.login();
      return true;
    }
  }
  tell(getErrCode(code));
  return false;
}

async function askAndOpen(service: CarrierLogin): Promise<boolean> {
  return (await askPermission('READ_PHONE_STATE', PHONE_STATE)) && openCarrierPage(service);
}

/** Whether the phone's own number opens an account: only the operator's server may learn it, and not every build can tell it. */
export const useHasCarrierLogin = () => !useIsOtherServer() && !!carrierLogin;

type Options = {
  /** Opens the carrier's page, or tells why it can't and answers false. */
  open?: (service: CarrierLogin) => Promise<boolean>;
  /** What the user is told when the chat server refuses; its own words when left out. */
  refusal?: string;
};

/** The login with the phone's own number, up to the point where the chat server has the carrier's token. */
export function useCarrierLogin({ open = askAndOpen, refusal }: Options = {}) {
  useOwnLogin();
  const wasRefused = useAppSelector((state) => state.login.failure);
  const [step, setStep] = useState<'idle' | 'asking' | 'exchanging'>('idle');

  useEffect(() => {
    if (step !== 'exchanging') return;
    const timer = setTimeout(() => setStep('idle'), EXCHANGE_TIMEOUT);
    return () => clearTimeout(timer);
  }, [step]);

  /** The carrier tells every screen that listens; the outcome belongs to the one that asked. */
  const asked = useRef<AbortSignal>(undefined);
  useEffect(() => {
    const onLogin = ({ code, content }: CarrierLoginEvent) => {
      const wish = asked.current;
      if (!wish) return;
      if (code === TOKEN) {
        asked.current = undefined;
        setStep(logIn(wish, registerRequest(content ?? '', refusal)) ? 'exchanging' : 'idle');
        return;
      }
      const isOutcome = code > LAST_NOTICE && ![NUMBER_FETCHED, READY, ALREADY_RUNNING].includes(code);
      if (!isOutcome) return;
      asked.current = undefined;
      setStep('idle');
      if (code !== DECLINED) tell(getErrCode(code));
    };
    const subscription = carrierLogin?.addListener('login', onLogin);
    return () => subscription?.remove();
  }, [refusal]);

  const start = async () => {
    if (!carrierLogin) return;
    setStep('asking');
    asked.current = wantLogin();
    let isOpen = false;
    try {
      isOpen = await open(carrierLogin);
    } catch (error) {
      tell(errorText(error) ?? '');
    }
    if (isOpen) return;
    asked.current = undefined;
    setStep('idle');
  };

  return { isRunning: step === 'asking' || (step === 'exchanging' && !wasRefused), start };
}
