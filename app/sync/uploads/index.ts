export {
  cancelUpload,
  isUploadActive,
  type NewFileMessage,
  removeUpload,
  retryUpload,
  sendFileMessage,
  type UploadOutcome,
} from './sendFileMessage';
