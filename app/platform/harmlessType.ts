import { UNKNOWN_TYPE } from './files.types';

/** What browsers show by itself without running anything in it that reaches the page's origin. */
const HARMLESS = new Set(
  Object.entries({
    application: 'pdf',
    text: 'plain',
    image: 'avif bmp gif heic heif jpeg jpg png tiff vnd.microsoft.icon webp x-icon',
    audio:
      '3gpp 3gpp2 aac amr flac m4a mp3 mp4 mpeg ogg opus vnd.dlna.adts vnd.wave wav wave webm x-aac x-flac x-m4a x-wav',
    video: '3gpp 3gpp2 mp4 mpeg ogg quicktime webm x-m4v x-matroska x-ms-wmv x-msvideo',
  }).flatMap(([family, kinds]) => kinds.split(' ').map((kind) => `${family}/${kind}`)),
);

const DRAWING = 'image/svg+xml';
/** Unless told, browsers take such text for Latin letters. */
export const UTF8_TEXT = 'text/plain;charset=utf-8';

/** Whether a file calls itself a drawing, whose few letters can take for ever to be drawn. */
export const isDrawing = (type: string | undefined): boolean => /^\s*image\/svg/i.test(type ?? '');

const withoutParameters = (type: string) => type.split(';')[0]!.trim().toLowerCase();

/**
 * The type by which a file from others may stand as a page of its own, if any. The whole of it counts: of
 * "application/pdf, text/html" a browser takes the end.
 */
export function harmlessType(type: string): string | undefined {
  if (UTF8_TEXT === type.toLowerCase().replace(/[\s"]/g, '')) return UTF8_TEXT;
  const plain = withoutParameters(type);
  return HARMLESS.has(plain) ? plain : undefined;
}

/**
 * The type by which an address hands a file out, whatever its sender called it. Drawings may hold scripts, but run none
 * where they are shown as pictures, and are shown by no other type.
 */
export const handedOutType = (type: string): string =>
  harmlessType(type) ?? (withoutParameters(type) === DRAWING ? DRAWING : UNKNOWN_TYPE);
