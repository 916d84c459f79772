import type { ComponentType } from 'react';

type Props = {
  refreshing: boolean;
  /** Called when the list was pulled down at its top, by a finger or by turning a mouse's wheel on. */
  onRefresh: () => void;
};

/** For the `refreshControl` of a virtualised list. */
export type RefreshControlType = ComponentType<Props>;
