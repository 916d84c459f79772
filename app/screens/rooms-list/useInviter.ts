import { useEffect } from 'react';

import { AppEventEmitter } from '@/lib/appEvents';
import { useAppSelector } from '@/store';

import { getParent } from './inviter';

/** Whether somebody has invited the user is nothing to bother them with. */
const meetInviter = () => void getParent().catch(() => {});

/** Gives a user who talks with nobody yet someone to talk to. Asks with each login, and once the user has named them. */
export function useInviter(isAlone: boolean) {
  const isAuthenticated = useAppSelector((state) => state.login.isAuthenticated);
  useEffect(() => {
    if (!isAlone || !isAuthenticated) return;
    meetInviter();
    AppEventEmitter.on('INVITER_NAMED', meetInviter);
    return () => AppEventEmitter.off('INVITER_NAMED', meetInviter);
  }, [isAlone, isAuthenticated]);
}
