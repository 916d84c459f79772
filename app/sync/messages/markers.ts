// Rows in a room's history that stand where more of it can be loaded.

/** Below the oldest message of a page. */
export const MESSAGE_TYPE_LOAD_MORE = 'load_more';
/** Before and after what was loaded around a message from long ago. */
export const MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK = 'load_previous_chunk';
export const MESSAGE_TYPE_LOAD_NEXT_CHUNK = 'load_next_chunk';

export const MESSAGE_TYPE_ANY_LOAD = [
  MESSAGE_TYPE_LOAD_MORE,
  MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK,
  MESSAGE_TYPE_LOAD_NEXT_CHUNK,
];

/**
 * Id of the row that stands for the messages not yet loaded next to this one. No message has such an id: the reader of ids
 * refuses what begins like it.
 */
export const generateLoadMoreId = (messageId: string) => `load-more-${messageId}`;
