/** A message as the server sends it, or as `buildMessage` left it. */
export type MessagePayload = { _id: string; rid: string; msg?: string; t?: string; [field: string]: unknown };
