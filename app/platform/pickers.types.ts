import type { KeptFile } from './files.types';

/** They answer nothing when the user cancels, and reject when the system refuses. */
export type Pickers = {
  takePhoto(): Promise<KeptFile | undefined>;
  takeVideo(): Promise<KeptFile | undefined>;
  /** Several pictures and videos. */
  chooseFromLibrary(): Promise<KeptFile[] | undefined>;
  /** One picture to stand for a person or a room, cropped to a square, as a data URL. */
  chooseAvatar(): Promise<string | undefined>;
  chooseFiles(): Promise<KeptFile[] | undefined>;
};
