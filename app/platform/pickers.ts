import { getDocumentAsync } from 'expo-document-picker';
import {
  type ImagePickerAsset,
  type ImagePickerOptions,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  UIImagePickerControllerQualityType,
  UIImagePickerPreferredAssetRepresentationMode,
} from 'expo-image-picker';

import { makeCompatible } from './compatiblePhoto';
import { device } from './device';
import { Failure } from './failure';
import { files } from './files';
import type { KeptFile } from './files.types';
import type { Pickers } from './pickers.types';
import { findTaken, noteCamera } from './takenPhoto';
import { beginTemporaryFiles } from './temporaryFiles';

const PHOTO_QUALITY = 0.8;

/** iOS lets nobody choose the frame, but cuts every photo to a square. */
const hasFreeCrop = !device.isIOS;

/** Lets the user choose, and leaves nothing behind of what was not taken over. */
async function pick<Picked>(open: () => Promise<Picked>): Promise<Picked> {
  const end = beginTemporaryFiles();
  return open().finally(end);
}

async function keep({ uri, fileName, mimeType: type, width, height }: ImagePickerAsset): Promise<KeptFile> {
  const name = fileName ?? undefined;
  return makeCompatible(await files.keep({ uri, name, type, width, height, isTemporary: true }));
}

const keepAll = async ({ assets }: ImagePickerResult): Promise<KeptFile[] | undefined> =>
  assets ? Promise.all(assets.map(keep)) : undefined;

async function openCamera(place: string, options: ImagePickerOptions): Promise<KeptFile | undefined> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) throw new Failure('Camera_refused');
  const open = () => noteCamera(place, () => launchCameraAsync(options));
  return (await pick(async () => keepAll(await open())))?.[0];
}

export const pickers: Pickers = {
  takePhoto: (place) =>
    openCamera(place, { mediaTypes: 'images', allowsEditing: hasFreeCrop, quality: PHOTO_QUALITY }),
  // An iPhone's best takes up to 2 MB a second, in a format that many other devices can't play.
  takeVideo: (place) =>
    openCamera(place, { mediaTypes: 'videos', videoQuality: UIImagePickerControllerQualityType.Medium }),
  findTaken,

  chooseFromLibrary: () =>
    pick(async () =>
      keepAll(
        await launchImageLibraryAsync({
          mediaTypes: ['images', 'videos'],
          allowsMultipleSelection: true,
          // Else iPhones hand over their own formats, which most browsers can't show.
          preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
        }),
      ),
    ),

  async chooseAvatar() {
    const { assets } = await pick(() =>
      launchImageLibraryAsync({
        mediaTypes: 'images',
        allowsEditing: true,
        aspect: [1, 1],
        quality: PHOTO_QUALITY,
        base64: true,
      }),
    );
    const content = assets?.[0]?.base64;
    // Whatever the picture was before, and its type still says.
    return content ? `data:image/jpeg;base64,${content}` : undefined;
  },

  chooseFiles: () =>
    pick(async () => {
      // By itself, Android's half would copy them while the screen stands still.
      const { assets } = await getDocumentAsync({ multiple: true, copyToCacheDirectory: false });
      if (!assets) return undefined;
      return Promise.all(
        assets.map(({ uri, name, mimeType: type }) => files.keep({ uri, name, type, isTemporary: true })),
      );
    }),
};
