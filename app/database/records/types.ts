// Shapes of what the records keep as JSON text.

export type PersonRef = { _id: string; username?: string; name?: string };

/** Also what the server says that this version doesn't know. */
export type Attachment = {
  fields?: { title?: string; value?: string; short?: boolean }[];
  ts?: string;
  attachments?: Attachment[];
  [property: string]: unknown;
};

export type LinkPreview = {
  _id: number;
  title?: string;
  description?: string;
  image?: string;
  url: string;
};

export type Reaction = { _id: string; emoji: string; usernames: string[] };

export type Translation = { _id: string; language: string; value: string };

/** Dates in it are texts. */
export type LastMessage = {
  _id: string;
  msg?: string;
  t?: string;
  u?: PersonRef;
  ts?: string;
  attachments?: Attachment[];
  [property: string]: unknown;
};

export type Visitor = { _id?: string; username?: string; token?: string; status?: string };
