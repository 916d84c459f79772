import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';

import { giveUpLogin } from '@/sync/session/wantedLogin';

/** Gives up the login that the user has asked for here when they leave the screen: it must not pull them in from elsewhere. */
export const useOwnLogin = () => useFocusEffect(useCallback(() => giveUpLogin, []));
