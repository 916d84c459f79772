import type { File } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';

const GRANT_READ = 1;

/**
 * Opens a file of the app's in another one, on Android. That may read this file alone, and only while it is open. Without a
 * type the system goes by the ending of its name.
 */
export const viewFile = ({ contentUri }: File, type?: string) =>
  startActivityAsync('android.intent.action.VIEW', {
    data: contentUri,
    flags: GRANT_READ,
    ...(type && { type }),
  });
