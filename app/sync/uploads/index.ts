export {
  cancelUpload,
  failUnlessSent,
  isUploadActive,
  removeUpload,
  retryUpload,
  sendFileMessage,
  type UploadOutcome,
} from './sendFileMessage';
export { loginHeaders, type NewFileMessage, startTransfer } from './transfer';
