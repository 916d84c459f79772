import type { ComponentType } from 'react';
import type { ColorValue } from 'react-native';

type Props = {
  refreshing: boolean;
  /** Called when the list was pulled down at its top. */
  onRefresh: () => void;
  /** Of the turning wheel, on iOS and in a browser. */
  tintColor: ColorValue;
  /** The same, on Android. */
  colors: ColorValue[];
  /** The disc behind the wheel, where there is one. */
  progressBackgroundColor: ColorValue;
};

/** For the `refreshControl` of a virtualised list. */
export type RefreshControlType = ComponentType<Props>;
