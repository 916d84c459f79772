import { useLayoutEffect } from 'react';

import { useAppSelector } from '@/store';
import * as HeaderButton from '@/ui/HeaderButton';

type Navigation = { setOptions(options: { headerLeft: () => React.ReactNode }): void };

/**
 * The first screen of a stack opens the drawer. Beside the permanent column of a wide window there is none to open, and the
 * button does `besideColumn`, or is left out.
 */
export function useDrawerButton(navigation: Navigation, testID?: string, besideColumn?: () => void) {
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  useLayoutEffect(() => {
    // The stack stands in the drawer, whose actions its own type doesn't list.
    const drawer = navigation as unknown as { toggleDrawer(): void };
    const onPress = isMasterDetail ? besideColumn : () => drawer.toggleDrawer();
    if (!onPress) return;
    navigation.setOptions({
      headerLeft: () => <HeaderButton.Drawer navigation={drawer} onPress={onPress} testID={testID} />,
    });
  }, [navigation, isMasterDetail, testID, besideColumn]);
}
