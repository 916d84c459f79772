export {
  DatabaseManager,
  findDatabases,
  getDatabase,
  type ServerDatabase,
  type TableName,
} from './DatabaseManager';
export { beginsWithText, equalsText, holdsText } from './holdsText';
export { useIsGone, useQuery, useRecord } from './hooks';
export * from './records';
export { RecordFacts } from './RecordFacts';
export { recordVersion } from './recordVersion';
export { Overtaken } from './overtaken';
export { isStorageFailure } from './storageFailure';
export { sanitizer } from './sanitizers';
export {
  assignFields,
  findRecord,
  findRecords,
  prepareCreate,
  prepareSave,
  replaceFields,
  saveBatch,
} from './writing';
