/*
 * Chooses the screens of the share window by the root in the store: the room list, the sending
 * screen and the server choice inside, or a single screen when no server could be opened. When the
 * root changes, React Navigation replaces one set by the other without a navigate call.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { useEffect } from 'react';

import i18n, { useLanguage } from '@/i18n';
import { AppNavigation } from '@/shell/navigation/AppNavigation';
import { StackAnimation, useStackOptions } from '@/shell/navigation/screenOptions';
import { useAppSelector } from '@/store';
import { ROOT_INSIDE } from '@/store/actions/app';

import { CloseButton } from './CloseButton';
import type { ShareRoutes } from './routes';
import { SelectServerView } from './SelectServerView';
import { ShareListView } from './ShareListView';
import { ShareView } from './ShareView';
import { WithoutServersView } from './WithoutServersView';

const Stack = createStackNavigator<ShareRoutes & { WithoutServersView: undefined }>();

/**
 * Defined outside the component because it depends on nothing that changes between renders.
 */
const withoutServers = { title: 'Zentrel', headerLeft: () => <CloseButton /> };

export function ShareNavigator() {
  const isInside = useAppSelector((state) => state.app.root === ROOT_INSIDE);
  const options = useStackOptions(StackAnimation);
  // Used as the navigator's key: a new language mounts it afresh, so titles already set are
  // translated again, and navigation returns to the first screen.
  const language = useLanguage();
  useEffect(() => {
    // Where this fails, opening the screen tries again.
    ShareView.preload().catch(() => {});
  }, []);
  return (
    <AppNavigation>
      <Stack.Navigator key={language} screenOptions={options}>
        {isInside ? (
          <>
            <Stack.Screen name="ShareListView" component={ShareListView} />
            <Stack.Screen name="ShareView" component={ShareView} />
            <Stack.Screen
              name="SelectServerView"
              component={SelectServerView}
              options={{ title: i18n.t('Select_Server') }}
            />
          </>
        ) : (
          <Stack.Screen name="WithoutServersView" component={WithoutServersView} options={withoutServers} />
        )}
      </Stack.Navigator>
    </AppNavigation>
  );
}
