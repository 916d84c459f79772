// Shapes of what the records keep as JSON text.

export type PersonRef = { _id: string; username?: string; name?: string };

/** Also what the server says that this version doesn't know. */
export type Attachment = {
  /** "file" for what was uploaded. */
  type?: string;
  title?: string;
  title_link?: string;
  description?: string;
  text?: string;
  color?: string;
  author_name?: string;
  author_link?: string;
  /** The address of the message that is quoted. */
  message_link?: string;
  ts?: Date | string;
  image_url?: string;
  image_type?: string;
  image_dimensions?: { width?: number; height?: number };
  audio_url?: string;
  video_url?: string;
  video_type?: string;
  video_size?: number;
  fields?: { title?: string; value?: string; short?: boolean }[];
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

/** How a server refused something: its status and what came with it. */
export type Refused = { status?: number; data?: Record<string, unknown> };
