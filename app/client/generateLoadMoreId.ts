/** Id of the row that stands for the messages not yet loaded next to this one. */
export const generateLoadMoreId = (messageId: string) => `load-more-${messageId}`;
