import type { ReactElement } from 'react';

import type { GlyphName } from '../CustomIcon';

export type ActionSheetOption = {
  /** Unique within one sheet. */
  title: string;
  icon: GlyphName;
  /** What it does can't be taken back. */
  danger?: boolean;
  onPress: () => void;
  /** The press gives or takes away what is so while the box is ticked. */
  box?: { isTicked: boolean; testID: string };
  testID?: string;
};

export type ActionSheetRecord = {
  options?: ActionSheetOption[];
  /** Stands above the options, `headerHeight` high. */
  customHeader?: ReactElement | null;
  headerHeight?: number;
  hasCancel?: boolean;
};

export type ActionSheetContextValue = {
  /** A sheet that is already open takes the new content. */
  showActionSheet(sheet: ActionSheetRecord): void;
  hideActionSheet(): void;
};
