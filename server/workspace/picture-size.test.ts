/** @jest-environment node */
import { pictureSize } from './picture-size';

/** A photo of 4000 × 3000 points, as a camera marks it. */
function photo(orientation: number) {
  const tiff = Buffer.from([
    0x4d,
    0x4d,
    0,
    42,
    0,
    0,
    0,
    8,
    0,
    1,
    1,
    0x12,
    0,
    3,
    0,
    0,
    0,
    1,
    0,
    orientation,
    0,
    0,
  ]);
  const exif = Buffer.concat([Buffer.from('Exif\0\0'), tiff]);
  // The length includes its own two bytes, since jpegSize moves on by 2 + length from the marker:
  // 28 + 2 = 30 here.
  const length = Buffer.from([0, exif.length + 2]);
  // The height, 0x0bb8 = 3000, stands before the width, 0x0fa0 = 4000, in the order jpegSize reads
  // them.
  const frame = Buffer.from([0xff, 0xc0, 0, 17, 8, 0x0b, 0xb8, 0x0f, 0xa0, 3, 0, 0, 0]);
  return Buffer.concat([Buffer.from([0xff, 0xd8, 0xff, 0xe1]), length, exif, frame]);
}
const webp = (kind: string, ...bytes: number[]) =>
  Buffer.concat([Buffer.from(`RIFF....WEBP${kind}....`), Buffer.from([...bytes, 0, 0, 0, 0])]);

// The VP8X row holds each size less one, 0x0f9f = 3999, as webpSize adds one there but not for
// 'VP8 '.
test.each([
  ['a photo taken level', photo(1), 4000, 3000],
  ['one taken upright', photo(6), 3000, 4000],
  ['a WebP with further parts', webp('VP8X', 0, 0, 0, 0, 0x9f, 0x0f, 0, 0xb7, 0x0b, 0), 4000, 3000],
  ['a plain WebP', webp('VP8 ', 0, 0, 0, 0x9d, 1, 0x2a, 0xa0, 0x0f, 0xb8, 0x0b), 4000, 3000],
])('%s', (_name, content, width, height) => expect(pictureSize(content)).toEqual({ width, height }));
