export * from './PickerView';
