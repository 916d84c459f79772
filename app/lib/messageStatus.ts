/** How far a stored message got on its way to the server. The numbers are kept in the database. */
export enum MessageStatus {
  SENT = 0,
  TEMP = 1,
  ERROR = 2,
}
