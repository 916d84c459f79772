import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useStore } from 'react-redux';

import type { RootState } from '@/store';
import { loginCancel } from '@/store/actions/login';

/** Gives up the login that is under way when the user leaves the screen: it must not pull them in from elsewhere. */
export function useOwnLogin() {
  const store = useStore<RootState>();
  useFocusEffect(
    useCallback(
      () => () => {
        if (store.getState().login.isFetching) store.dispatch(loginCancel());
      },
      [store],
    ),
  );
}
