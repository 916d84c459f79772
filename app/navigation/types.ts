import type { StackScreenProps } from '@react-navigation/stack';

/** The parameters of every route by its name, as the table of routes above all screens declares them. */
export type Routes = { [Name in keyof ReactNavigation.RootParamList]: ReactNavigation.RootParamList[Name] };
export type RouteName = keyof Routes & string;

/** What a screen is given: the parameters that the table of routes states for it, and its way on. */
export type ScreenProps<Name extends RouteName> = StackScreenProps<Routes, Name>;

/** The parameters after a route's name, which can be left out where the route has none or needs none. */
export type ParamsOf<Name extends RouteName> = undefined extends Routes[Name]
  ? [params?: Routes[Name]]
  : [params: Routes[Name]];
