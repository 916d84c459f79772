export const UNNAMED = 'fileMessage';
export const UNKNOWN_TYPE = 'application/octet-stream';

/** A file that the app keeps until it was sent or removed. */
export type KeptFile = {
  /** Lasting: names the file also after a restart. */
  path: string;
  name: string;
  /** Its true MIME type. */
  type: string;
  /** In bytes. */
  size: number;
  width?: number;
  height?: number;
};

export type FileSource = Partial<Omit<KeptFile, 'path' | 'size'>> & {
  /** Where the content is found now: a file of the phone's, or an address that the browser made for it. */
  uri: string;
  /** The content itself, where the system hands it out. */
  content?: Blob;
  /** It lies there for this app alone, which moves it then, unless it is still another app's. */
  isTemporary?: boolean;
  /** It was handed to the share window, which may be open beside the app. */
  isShared?: boolean;
};

export type UploadRequest = {
  url: string;
  headers: Record<string, string>;
  /** Further fields of the form, sent along. The file's own is "file". */
  fields: Record<string, string>;
  path: string;
  type: string;
  onProgress(sent: number, total: number): void;
};

export type RunningUpload = {
  /** Any answer of the server's; rejects when there is none, and when the upload was cancelled. */
  done: Promise<{ status: number; body: string }>;
  cancel(): void;
};

/** One registry from a lasting path to a file with its name and type. */
export type Files = {
  keep(source: FileSource): Promise<KeptFile>;
  /** Harmless for a file that is gone. */
  remove(path: string): Promise<void>;
  /**
   * Removes what was kept by pages that have ended, save for the paths that `findUsed` answers. It is asked only where there is
   * any, and nothing is removed when it fails.
   */
  removeLeft(findUsed: () => Promise<string[]>): Promise<void>;
  /** What a picture or player can show of a file kept, or downloaded by `mediaCache`, since the app started. */
  uri(path: string): string;
  /** How many uploads to hand it at a time. */
  uploadsAtOnce: number;
  /** Streams the file out. */
  upload(request: UploadRequest): RunningUpload;
};
