import type { File } from 'expo-file-system';
import { Share } from 'react-native';

import { device } from './device';
import { diskName, fileAt, makeFolder } from './fileLocation';
import type { FileViewer } from './fileViewer.types';
import { viewFile } from './viewFile';

const ENDING = /\.\w+$/;
const ANY_TYPE = '*/*';
const IS_OPEN = 'E_ACTIVITY_ALREADY_STARTED';

/** What opens it goes by the ending of its name, and shows the rest. The copy lies and goes with what was downloaded. */
async function copyUnderName(path: string, name: string): Promise<File> {
  const source = fileAt(path);
  const [ending = ''] = ENDING.exec(path) ?? [];
  const isComplete = name.toLowerCase().endsWith(ending.toLowerCase());
  const folder = `${path}-named`;
  makeFolder(folder);
  const file = fileAt(`${folder}/${diskName(isComplete ? name : name + ending)}`);
  if (!file.exists || file.size !== source.size) await source.copy(file, { overwrite: true });
  return file;
}

export const fileViewer: FileViewer = {
  async show(loading, { name }) {
    const path = await loading;
    if (!path) return;
    const file = await copyUnderName(path, name);
    if (device.isIOS) {
      await Share.share({ url: file.uri });
      return;
    }
    // Of an unknown type, the user may know who can read it.
    const shown = viewFile(file).catch(() => viewFile(file, ANY_TYPE));
    await shown.catch((error) => {
      // Another file is before the user already.
      if (error.code !== IS_OPEN) throw error;
    });
  },
};
