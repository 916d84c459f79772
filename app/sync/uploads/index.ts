export {
  cancelUpload,
  failUnlessSent,
  isUploadActive,
  removeUpload,
  retryUpload,
  sendFileMessage,
  stopUpload,
  storeUnstoredFiles,
  type UploadOutcome,
} from './sendFileMessage';
export { loginHeaders, type NewFileMessage, startTransfer } from './transfer';
