import { requireOptionalNativeModule } from 'expo';

export const FRIEND = 0;
export const MOMENTS = 1;

/** A messaging app that people know each other from. */
type Messenger = {
  /** Hands it a link, for a friend or for the feed that all friends see. What the user does with it there isn't told. */
  share(link: string, scene: typeof FRIEND | typeof MOMENTS): void;
};

/** An operator brings the messaging app into a build as a native module of this name; without it there is none. */
export const messenger = requireOptionalNativeModule<Messenger>('DownloadApk');
