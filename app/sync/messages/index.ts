export { deleteLocalMessage } from './deleteLocalMessage';
export { inTurn } from './deliver';
export { editMessage } from './editMessage';
export { findInPlace } from './findInPlace';
export { findMessages, toRecords } from './findMessages';
export { followRoom } from './followRoom';
export { followThread } from './followThread';
export {
  loadLatestMessages,
  loadMessagesForRoom,
  loadMissedMessages,
  loadNextMessages,
  loadSurroundingMessages,
  loadThreadMessages,
  refreshMessages,
} from './history';
export {
  fetchSingleMessage,
  findThreadTitle,
  getMessageById,
  getThreadById,
  getThreadMessageById,
  getThreadName,
  threadTitle,
  toldTitle,
} from './lookups';
export {
  MESSAGE_TYPE_ANY_LOAD,
  MESSAGE_TYPE_LOAD_MORE,
  MESSAGE_TYPE_LOAD_NEXT_CHUNK,
  MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK,
} from './markers';
export { followAttachments } from './quoted';
export { noteSeen, readMessages } from './readMessages';
export {
  isPrivateAnswer,
  type PrivateAnswer,
  removePrivateAnswer,
  storePrivateAnswer,
} from './privateAnswers';
export { findSecrecy, sendInClear } from './sendInClear';
export { resendMessage, sendMessage } from './sendMessage';
export { listThreads } from './threads';
export { toggleReaction } from './toggleReaction';
