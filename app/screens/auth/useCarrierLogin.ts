import { useCallback, useEffect, useState } from 'react';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { showAlert } from '@/platform/alert';
import { carrierLogin } from '@/platform/carrierLogin';
import type { CarrierLogin, CarrierLoginEvent } from '@/platform/carrierLogin.types';
import { useAppDispatch, useAppSelector } from '@/store';
import { registerRequest } from '@/store/actions/login';

import { askPermission } from './askPermission';
import { ALREADY_RUNNING, DECLINED, getErrCode, NUMBER_FETCHED, READY, TOKEN } from './carrierCodes';
import { carrierPage } from './carrierPage';

const STEP_TIMEOUT = 5000;
/** How long the chat server may take before the user can try again. */
const EXCHANGE_TIMEOUT = 5000;
/** Codes up to this one are no outcomes. */
const LAST_NOTICE = 1000;

const UNSUPPORTED = '您的设备不支持一键登录';
const PHONE_STATE = {
  unavailable: UNSUPPORTED,
  refused: '您已经拒绝授权，您将无法使用一键登录功能',
  blocked: '您已经禁用APP读写手机状态和身份权限,一键登录功能将受限',
};

const tell = (text: string) => showErrorAlert(`${text}\n请再试一次或切换其它注册方式`, i18n.t('Oops'));

/** Answers whether the carrier's page is open; its outcome comes as an event. */
async function openCarrierPage(service: CarrierLogin): Promise<boolean> {
  service.configure(carrierPage);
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

/** The login with the phone's own number, up to the point where the chat server has the carrier's token. */
export function useCarrierLogin() {
  const dispatch = useAppDispatch();
  const wasRefused = useAppSelector((state) => state.login.failure);
  const [step, setStep] = useState<'idle' | 'asking' | 'exchanging'>('idle');

  useEffect(() => {
    if (step !== 'exchanging') return;
    const timer = setTimeout(() => setStep('idle'), EXCHANGE_TIMEOUT);
    return () => clearTimeout(timer);
  }, [step]);

  useEffect(() => {
    const onLogin = ({ code, content }: CarrierLoginEvent) => {
      if (code === TOKEN) {
        setStep('exchanging');
        dispatch(registerRequest(content ?? ''));
        return;
      }
      const isOutcome = code > LAST_NOTICE && ![NUMBER_FETCHED, READY, ALREADY_RUNNING].includes(code);
      if (!isOutcome) return;
      setStep('idle');
      if (code !== DECLINED) tell(getErrCode(code));
    };
    const subscription = carrierLogin?.addListener('login', onLogin);
    return () => subscription?.remove();
  }, [dispatch]);

  const start = useCallback(async () => {
    if (!carrierLogin) {
      showAlert({ message: UNSUPPORTED, buttons: [{ text: '确定' }] });
      return;
    }
    setStep('asking');
    let isOpen = false;
    try {
      const isAllowed = await askPermission('READ_PHONE_STATE', PHONE_STATE);
      isOpen = isAllowed && (await openCarrierPage(carrierLogin));
    } catch (error) {
      tell(errorText(error) ?? '');
    }
    if (!isOpen) setStep('idle');
  }, []);

  return { isRunning: step === 'asking' || (step === 'exchanging' && !wasRefused), start };
}
