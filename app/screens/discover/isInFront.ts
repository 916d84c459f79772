import type { NavigationProp, ParamListBase } from '@react-navigation/native';

import { store } from '@/store';
import { isAppInFront } from '@/store/selectors';

type State = ReturnType<NavigationProp<ParamListBase>['getState']>;
type Navigation = {
  getParent(): Navigation | undefined;
  getState(): State | undefined;
  isFocused(): boolean;
};

/** A screen keeps the focus while the drawer is open beside it. Only then the drawer has an entry in its navigator's history. */
function isBesideDrawer(navigation: Navigation): boolean {
  const state = navigation.getState();
  if (state?.type === 'drawer') return !!state.history?.some((entry) => Object(entry).type === 'drawer');
  const parent = navigation.getParent();
  return !!parent && isBesideDrawer(parent);
}

/** Whether the user has a screen before them, and nothing else. */
export const isInFront = (navigation: Navigation) =>
  navigation.isFocused() && !isBesideDrawer(navigation) && isAppInFront(store.getState());
