import type { BottomTabNavigationProp } from '@react-navigation/bottom-tabs';
import type { ParamListBase } from '@react-navigation/native';
import { useEffect, useState } from 'react';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useDrawerButton } from '@/screens/shared/useDrawerButton';

import { readText } from './pageMessages';
import { WebAppPage } from './WebAppPage';

/** The start page of the operator's web application. */
export function DiscoverView({ navigation }: ScreenProps<'DiscoverView'>) {
  const [round, setRound] = useState(0);
  useDrawerButton(navigation, 'settings-view-drawer');

  // A link can have led to a site that shows nothing in a frame, and offers no way back.
  useEffect(() => {
    const tabs = navigation.getParent<BottomTabNavigationProp<ParamListBase>>();
    return tabs?.addListener('tabPress', () => {
      if (navigation.isFocused()) setRound((count) => count + 1);
    });
  }, [navigation]);

  return (
    <WebAppPage
      key={round}
      title={i18n.t('Discover')}
      moves={{
        go: ({ page, title }) =>
          navigation.navigate('WebsiteView', { page: readText(page), title: readText(title) }),
      }}
      testID="discover-view"
    />
  );
}
