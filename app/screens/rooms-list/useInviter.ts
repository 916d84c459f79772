import { useEffect } from 'react';

import { useAppSelector } from '@/store';

import { getParent } from './inviter';

/** Gives a user who talks with nobody yet someone to talk to. Asks with each login. */
export function useInviter(isAlone: boolean) {
  const isAuthenticated = useAppSelector((state) => state.login.isAuthenticated);
  useEffect(() => {
    // Whether somebody has invited the user is nothing to bother them with.
    if (isAlone && isAuthenticated) getParent().catch(() => {});
  }, [isAlone, isAuthenticated]);
}
