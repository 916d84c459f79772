import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationState,
  type PartialState,
} from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;
type Params = object | undefined;

export const navigationRef = createNavigationContainerRef<Record<string, Params>>();

/** The deepest active route last reported. */
export const routeNameRef: { current?: string } = {};

/** The navigators in front, from the outermost to the innermost. */
function findFocused(state: State | undefined): State[] {
  return state?.key ? [state, ...findFocused(state.routes[state.index ?? 0]?.state)] : [];
}

/** The mounted navigator that has the route: outward from the screen in front, then anywhere. */
export function findOwner(root: State | undefined, name: string): State | undefined {
  const declares = (state: State) => state.routeNames?.includes(name);
  const findInside = (state: State | undefined): State | undefined => {
    if (!state?.key) return undefined;
    if (declares(state)) return state;
    for (const route of state.routes) {
      const owner = findInside(route.state);
      if (owner) return owner;
    }
    return undefined;
  };
  return findFocused(root).reverse().find(declares) ?? findInside(root);
}

/**
 * Goes to a route wherever it lives, and brings it to the front; a screen already in its stack is returned to, not
 * opened twice.
 */
function navigate(name: string, params?: Params) {
  if (!navigationRef.isReady()) return;
  const owner = findOwner(navigationRef.getRootState(), name);
  navigationRef.dispatch({ ...CommonActions.navigate(name, params, { pop: true }), target: owner?.key });
}

function back() {
  if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack();
}

/** Moves the user from code that is no screen. Without a mounted navigator each call does nothing. */
export const NavigationService = { navigationRef, routeNameRef, navigate, back };
