export { scrollPersistTaps as listPersistTaps } from './scrollPersistTaps';
