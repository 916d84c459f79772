export type LayoutDirection = {
  isRTL(): boolean;
  /** For the view around the whole app, which hands the direction down where the platform doesn't. */
  rootProps: object;
  /** What to call the side where lines start, to a navigator that keeps its drawer open there. */
  drawerPosition?: 'left';
  /** The direction of the very first start, when none has been set yet. To be called before anything is drawn. */
  begin(rtl: boolean): void;
  /** Forces the direction, with left and right swapped in it. Screens follow after a restart of the app. */
  set(rtl: boolean): void;
};
