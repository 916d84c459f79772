export { removeLeftFiles } from './leftFiles';
export {
  cancelUpload,
  endArrived,
  failUnlessSent,
  isUploadActive,
  isUploading,
  removeUpload,
  retryUpload,
  sendFileMessage,
  stopUpload,
  storeNotedFiles,
  type UploadOutcome,
} from './sendFileMessage';
export { isVoice, type NewFileMessage } from './transfer';
