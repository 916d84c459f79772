export { CheckMark } from './CheckMark';
export { ChoiceSheet, useChoiceSheet } from './ChoiceSheet';
export { MultiSelect } from './MultiSelect';
export { MultiSelectChips } from './MultiSelectChips';
export { MultiSelectInput } from './MultiSelectInput';
export { MultiSelectItems } from './MultiSelectItems';
export { Select } from './Select';
export type { Choice } from './types';
