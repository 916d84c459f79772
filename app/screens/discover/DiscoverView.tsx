import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useDrawerButton } from '@/screens/shared/useDrawerButton';

import { readText } from './pageMessages';
import { WebAppPage } from './WebAppPage';

/** The start page of the operator's web application. */
export function DiscoverView({ navigation }: ScreenProps<'DiscoverView'>) {
  useDrawerButton(navigation, 'settings-view-drawer');
  return (
    <WebAppPage
      title={i18n.t('Discover')}
      takesBack
      answers={{
        go: ({ page, title }) =>
          navigation.navigate('WebsiteView', { page: readText(page), title: readText(title) }),
      }}
      testID="discover-view"
    />
  );
}
