import type { NavigationState, PartialState } from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;

/** The route in front at the deepest level. */
export function getActiveRoute(state: State | undefined): State['routes'][number] | undefined {
  const route = state?.routes[state.index ?? 0];
  return route?.state ? getActiveRoute(route.state) : route;
}

/** Leads on by itself whenever it is shown. */
const isPassed = ({ name }: { name: string }) => name === 'OnboardingView';

/** How many screens one can go back to from the one in front: below it in a stack, or in another tab. */
export function countSteps(state: State | undefined): number {
  if (!state) return 0;
  const { index = 0, routes, type } = state;
  const { history } = state as { history?: unknown[] };
  const own =
    type === 'stack'
      ? routes.slice(0, index).filter((route) => !isPassed(route)).length
      : Math.max((history?.length ?? 1) - 1, 0);
  return own + countSteps(routes[index]?.state);
}

export const getActiveRouteName = (state: State | undefined) => getActiveRoute(state)?.name;
