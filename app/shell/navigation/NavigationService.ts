import {
  CommonActions,
  StackActions,
  createNavigationContainerRef,
  type NavigationState,
  type PartialState,
} from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;
type Params = object | undefined;

export const navigationRef = createNavigationContainerRef<Record<string, Params>>();

/** The deepest active route last reported. */
export const routeNameRef: { current?: string } = {};

/** The mounted navigator that has the route, looking in the branch in front first. */
function findOwner(state: State | undefined, name: string): State | undefined {
  if (!state?.key) return undefined;
  const active = state.routes[state.index ?? 0];
  const branches = [active, ...state.routes.filter((route) => route !== active)];
  for (const branch of branches) {
    const owner = findOwner(branch?.state, name);
    if (owner) return owner;
  }
  return state.routeNames?.includes(name) ? state : undefined;
}

/** Goes to a route wherever it lives; a screen already in its stack is returned to, not opened twice. */
function navigate(name: string, params?: Params) {
  if (!navigationRef.isReady()) return;
  const owner = findOwner(navigationRef.getRootState(), name);
  navigationRef.dispatch({ ...CommonActions.navigate(name, params, { pop: true }), target: owner?.key });
}

function replace(name: string, params?: Params) {
  if (!navigationRef.isReady()) return;
  const owner = findOwner(navigationRef.getRootState(), name);
  if (owner?.type !== 'stack') return navigate(name, params);
  navigationRef.dispatch({ ...StackActions.replace(name, params), target: owner.key });
  // Replacing leaves the focus where it was, so bring the stack to the front.
  navigationRef.dispatch({ ...CommonActions.navigate(name, params), target: owner.key });
}

function back() {
  if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack();
}

/** Moves the user from code that is no screen. Without a mounted navigator each call does nothing. */
export const NavigationService = { navigationRef, routeNameRef, navigate, replace, back };
