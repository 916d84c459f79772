export type AppPackage = {
  /** Hands the package to whoever installs it; what that finds wrong with it, it tells by itself. */
  install(): Promise<void>;
};

type DownloadOptions = {
  /** Of the file. */
  name: string;
  /** In bytes, once the size of the whole is known. */
  onProgress(loaded: number, total: number): void;
  signal: AbortSignal;
};

/** Loads a newer version of this app. Resolves only with a complete package. */
export type DownloadAppPackage = (url: string, options: DownloadOptions) => Promise<AppPackage>;
