export { ActionSheetProvider, useActionSheet } from './ActionSheetProvider';
export type { ActionSheetOption, ActionSheetRecord } from './types';
