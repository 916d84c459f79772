import { Directory, File, Paths } from 'expo-file-system';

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

/** iOS goes on with an upload when the app ends, and has tried for long enough then. */
const LONGEST_UPLOAD = 24 * 3_600_000;

/** Removes what iOS had written for uploads: only the app that began one does so by itself. */
export function removeOldUploads() {
  const folder = new Directory(Paths.cache, 'uploads');
  if (!folder.exists) return;
  for (const file of folder.list()) {
    const isOld = file instanceof File && Date.now() - (file.modificationTime ?? 0) > LONGEST_UPLOAD;
    if (isOld) file.delete();
  }
}
