export { removeLeftFiles } from './leftFiles';
export {
  cancelUpload,
  endArrived,
  failUnlessSent,
  isUploadActive,
  removeUpload,
  retryUpload,
  sendFileMessage,
  stopUpload,
  storeNotedFiles,
  type UploadOutcome,
} from './sendFileMessage';
export { loginHeaders, type NewFileMessage, startTransfer } from './transfer';
