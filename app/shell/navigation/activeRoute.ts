import type { NavigationState, PartialState } from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;

/** The route in front at the deepest level. */
export function getActiveRoute(state: State | undefined): State['routes'][number] | undefined {
  const route = state?.routes[state.index ?? 0];
  return route?.state ? getActiveRoute(route.state) : route;
}

export const getActiveRouteName = (state: State | undefined) => getActiveRoute(state)?.name;
