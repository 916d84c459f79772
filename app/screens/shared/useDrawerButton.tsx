import { useLayoutEffect } from 'react';

import { useAppSelector } from '@/store';
import * as HeaderButton from '@/ui/HeaderButton';

type Navigation = { setOptions(options: { headerLeft: () => React.ReactNode }): void };

/** The first screen of a stack opens the drawer. Beside the permanent column of a wide window there is none to open. */
export function useDrawerButton(navigation: Navigation, testID?: string) {
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  useLayoutEffect(() => {
    if (isMasterDetail) return;
    // The stack stands in the drawer, whose actions its own type doesn't list.
    const drawer = navigation as unknown as { toggleDrawer(): void };
    navigation.setOptions({ headerLeft: () => <HeaderButton.Drawer navigation={drawer} testID={testID} /> });
  }, [navigation, isMasterDetail, testID]);
}
