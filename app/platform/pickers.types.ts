import type { KeptFile } from './files.types';

/** They answer nothing when the user cancels, and reject when the system refuses. */
export type Pickers = {
  takePhoto(place: string): Promise<KeptFile | undefined>;
  takeVideo(place: string): Promise<KeptFile | undefined>;
  /** What was taken for this place when the system ended the app behind the camera. It is handed over once. */
  findTaken(place: string): Promise<KeptFile | undefined>;
  /** Several pictures and videos. */
  chooseFromLibrary(): Promise<KeptFile[] | undefined>;
  /** One picture to stand for a person or a room, cropped to a square, as a data URL. */
  chooseAvatar(): Promise<string | undefined>;
  chooseFiles(): Promise<KeptFile[] | undefined>;
};
