import { Directory, Paths } from 'expo-file-system';

export const CAMERA_FOLDER = 'ImagePicker';
/** Where pickers and the recorder write. What they hand over is moved on; they never remove what else they made. */
const FOLDERS = [CAMERA_FOLDER, 'DocumentPicker', 'Audio', 'ExpoAudio'];

/** How many are at work. */
let users = 0;

export function removeTemporaryFiles() {
  if (users) return;
  for (const name of FOLDERS) {
    const folder = new Directory(Paths.cache, name);
    try {
      if (folder.exists) folder.delete();
    } catch {
      // It is tried again the next time.
    }
  }
}

/** To be called before something writes there, and what it answers once its files were moved. */
export function beginTemporaryFiles(): () => void {
  // The app may have been ended amid the last ones.
  removeTemporaryFiles();
  users++;
  return () => {
    users--;
    removeTemporaryFiles();
  };
}
