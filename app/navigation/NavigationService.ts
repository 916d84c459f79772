import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationState,
  type PartialState,
  StackActions,
} from '@react-navigation/native';

import type { ParamsOf, RouteName, Routes } from './types';

type State = NavigationState | PartialState<NavigationState>;
type Params = object | undefined;

export const navigationRef = createNavigationContainerRef<Routes>();

/** The deepest active route last reported. */
export const routeNameRef: { current?: string } = {};

/** The navigator in which each route opens from elsewhere, as the navigators now in use have it. */
export const homesRef: { current: Partial<Record<string, string>> } = { current: {} };

/** The navigators in front, from the outermost to the innermost. */
function findFocused(state: State | undefined): State[] {
  return state?.key ? [state, ...findFocused(state.routes[state.index ?? 0]?.state)] : [];
}

/** The mounted navigator that has the route: outward from the screen in front, then anywhere. */
function findOwner(root: State | undefined, name: string): State | undefined {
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

type Step = { name: string; params?: Params; target?: string };

/**
 * How to reach a route: outward from the screen in front, else in its home, which is opened if need be. Where the home
 * shows the screen for good, going there is enough.
 */
export function findWay(
  root: State | undefined,
  name: string,
  params?: Params,
  homes = homesRef.current,
): Step {
  const isIn = (state: State | undefined) => state?.routeNames?.includes(name);
  const inFront = findFocused(root).reverse().find(isIn);
  const home = homes[name];
  if (inFront || !home) return { name, params, target: (inFront ?? findOwner(root, name))?.key };

  const owner = findOwner(root, home);
  const opened = owner?.routes.find((route) => route.name === home)?.state;
  if (isIn(opened)) return { name, params, target: opened?.key };
  if (opened) return { name: home, target: owner?.key };
  // A tab keeps its own first screen below.
  const initial = owner?.type !== 'tab';
  return { name: home, params: { screen: name, params, initial }, target: owner?.key };
}

/**
 * Goes to a route wherever it lives on a phone or a tablet, and brings it to the front; a screen already in its stack is
 * returned to, not opened twice.
 */
function navigate<Name extends RouteName>(name: Name, ...[params]: ParamsOf<Name>) {
  if (!navigationRef.isReady()) return;
  const way = findWay(navigationRef.getRootState(), name, params as Params);
  const action = CommonActions.navigate(way.name, way.params, { pop: true });
  navigationRef.dispatch({ ...action, target: way.target });
}

/** Opens one more screen of a route in the stack that is its home, above those that are there. */
function push<Name extends RouteName>(name: Name, ...[params]: ParamsOf<Name>) {
  if (!navigationRef.isReady()) return;
  const home = homesRef.current[name];
  const isInFront = findFocused(navigationRef.getRootState()).some((state) =>
    state.routeNames?.includes(name),
  );
  if (home && !isInFront) navigate(home as 'ChatsStackNavigator');
  const target = findOwner(navigationRef.getRootState(), name)?.key;
  navigationRef.dispatch({ ...StackActions.push(name, params as Params), target });
}

/**
 * Leaves of a stack only these of its screens, as they are. Of what lies in front it changes nothing, and no screen takes it
 * for its user's way back.
 */
function keepScreens(stack: NavigationState, routes: NavigationState['routes']) {
  const index = routes.length - 1;
  navigationRef.dispatch({ ...CommonActions.reset({ ...stack, routes, index }), target: stack.key });
}

/** Takes away what lies over the first screen of a route in its stack, whichever is in front. */
function uncover(name: string) {
  if (!navigationRef.isReady()) return;
  const stack = findOwner(navigationRef.getRootState(), name) as NavigationState | undefined;
  const first = stack?.routes.findIndex((route) => route.name === name) ?? -1;
  if (stack && first >= 0 && first < stack.index) keepScreens(stack, stack.routes.slice(0, first + 1));
}

/** Whether the navigator of a route is mounted, which takes a moment after the start. */
const isMounted = (name: string) =>
  navigationRef.isReady() && !!findOwner(navigationRef.getRootState(), name);

/** The screen in front with the room that it is about: a screen may be led from one room to another. */
function findPlace(): string {
  const { key, params } = (navigationRef.isReady() && navigationRef.getCurrentRoute()) || {};
  return JSON.stringify([key, (params as { rid?: string } | undefined)?.rid]);
}

function back() {
  if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack();
}

/** Moves the user from one screen to another. Without a mounted navigator each call does nothing. */
export const NavigationService = {
  navigationRef,
  routeNameRef,
  navigate,
  push,
  uncover,
  keepScreens,
  back,
  isMounted,
  findPlace,
};
