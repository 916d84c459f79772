import { getDocumentAsync } from 'expo-document-picker';
import {
  type ImagePickerOptions,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  UIImagePickerPreferredAssetRepresentationMode,
} from 'expo-image-picker';
import { Platform } from 'react-native';

import { Failure } from './failure';
import { files } from './files';
import type { KeptFile } from './files.types';
import type { Pickers } from './pickers.types';

const PHOTO_QUALITY = 0.8;

/** iOS lets nobody choose the frame, but cuts every photo to a square. */
const hasFreeCrop = Platform.OS !== 'ios';

const keepAll = async ({ assets }: ImagePickerResult): Promise<KeptFile[] | undefined> =>
  assets
    ? Promise.all(
        assets.map(({ uri, fileName, mimeType, width, height }) =>
          files.keep({ uri, name: fileName ?? undefined, type: mimeType, width, height }),
        ),
      )
    : undefined;

async function openCamera(options: ImagePickerOptions): Promise<KeptFile | undefined> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) throw new Failure('Camera_refused');
  return (await keepAll(await launchCameraAsync(options)))?.[0];
}

export const pickers: Pickers = {
  takePhoto: () => openCamera({ mediaTypes: 'images', allowsEditing: hasFreeCrop, quality: PHOTO_QUALITY }),
  takeVideo: () => openCamera({ mediaTypes: 'videos' }),

  chooseFromLibrary: async () =>
    keepAll(
      await launchImageLibraryAsync({
        mediaTypes: ['images', 'videos'],
        allowsMultipleSelection: true,
        // Else iPhones hand over their own formats, which most browsers can't show.
        preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
      }),
    ),

  async chooseAvatar() {
    const { assets } = await launchImageLibraryAsync({
      mediaTypes: 'images',
      allowsEditing: true,
      aspect: [1, 1],
      quality: PHOTO_QUALITY,
      base64: true,
    });
    const picture = assets?.[0];
    return picture?.base64 ? `data:${picture.mimeType ?? 'image/jpeg'};base64,${picture.base64}` : undefined;
  },

  async chooseFiles() {
    const { assets } = await getDocumentAsync({ multiple: true });
    if (!assets) return undefined;
    return Promise.all(assets.map(({ uri, name, mimeType }) => files.keep({ uri, name, type: mimeType })));
  },
};
