export type LayoutDirection = {
  isRTL(): boolean;
  /** Forces the direction, with left and right swapped in it. Screens follow after a restart of the app. */
  set(rtl: boolean): void;
};
