import { RefreshControl as SystemRefreshControl } from 'react-native';

import type { RefreshControlType } from './RefreshControl.types';

/** A list may add props of its own to it. */
export const RefreshControl: RefreshControlType = (props) => <SystemRefreshControl {...props} />;
