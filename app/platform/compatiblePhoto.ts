import { requireOptionalNativeModule } from 'expo';
import type { ImagePickerAsset } from 'expo-image-picker';

type PhotoConverter = {
  toJpeg(source: string, target: string): Promise<{ width: number; height: number } | null>;
};

/** Our own, in `modules/photo-converter`, for Android. iOS converts by itself. */
const converter = requireOptionalNativeModule<PhotoConverter>('PhotoConverter');

const ENDING = /\.(heic|heif)$/i;

/** A chosen photo in a form that browsers can show. Most can't show HEIC, in which some Android phones take theirs. */
export async function makeCompatible(photo: ImagePickerAsset): Promise<ImagePickerAsset> {
  if (!converter || !/^image\/hei[cf]$/.test(photo.mimeType ?? '')) return photo;
  const uri = `${photo.uri}.jpg`;
  // What can't be converted can still be sent.
  const size = await converter.toJpeg(photo.uri, uri).catch(() => null);
  if (!size) return photo;
  const fileName = photo.fileName && `${photo.fileName.replace(ENDING, '')}.jpg`;
  return { ...photo, ...size, uri, fileName, mimeType: 'image/jpeg' };
}
