import { RefreshControl as SystemRefreshControl } from 'react-native';

import { useColors } from '@/theme';

import type { RefreshControlType } from './RefreshControl.types';

/** A list may add props of its own to it. */
export const RefreshControl: RefreshControlType = (props) => {
  const { auxiliaryText, focusedBackground } = useColors();
  return (
    <SystemRefreshControl
      tintColor={auxiliaryText}
      colors={[auxiliaryText]}
      progressBackgroundColor={focusedBackground}
      {...props}
    />
  );
};
