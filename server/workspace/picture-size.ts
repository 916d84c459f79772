type Size = { width: number; height: number };

/** Width and height of a picture as it is drawn, as far as its first bytes tell them: clients keep its place while it loads. */
export function pictureSize(content: Buffer): Size | undefined {
  if (content.length < 30) return undefined;
  if (content.toString('latin1', 1, 4) === 'PNG') {
    return { width: content.readUInt32BE(16), height: content.readUInt32BE(20) };
  }
  if (content.toString('latin1', 0, 3) === 'GIF') {
    return { width: content.readUInt16LE(6), height: content.readUInt16LE(8) };
  }
  if (content.toString('latin1', 8, 12) === 'WEBP') return webpSize(content);
  return content.readUInt16BE(0) === 0xffd8 ? jpegSize(content) : undefined;
}

function webpSize(content: Buffer): Size | undefined {
  switch (content.toString('latin1', 12, 16)) {
    case 'VP8 ':
      return { width: content.readUInt16LE(26) & 0x3fff, height: content.readUInt16LE(28) & 0x3fff };
    case 'VP8L': {
      const bits = content.readUInt32LE(21);
      return { width: (bits & 0x3fff) + 1, height: ((bits >>> 14) & 0x3fff) + 1 };
    }
    case 'VP8X':
      return { width: content.readUIntLE(24, 3) + 1, height: content.readUIntLE(27, 3) + 1 };
    default:
      return undefined;
  }
}

const ORIENTATION = 0x0112;

/** Whether a camera that was held upright has marked the picture to be turned on its side. */
function isTurned(exif: Buffer): boolean {
  if (exif.toString('latin1', 0, 4) !== 'Exif') return false;
  const tiff = exif.subarray(6);
  const isLittle = tiff.toString('latin1', 0, 2) === 'II';
  const short = (at: number) => (isLittle ? tiff.readUInt16LE(at) : tiff.readUInt16BE(at));
  const directory = isLittle ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4);
  for (let entry = 0; entry < short(directory); entry++) {
    const at = directory + 2 + entry * 12;
    if (short(at) === ORIENTATION) return short(at + 8) >= 5;
  }
  return false;
}

/** The size stands in the first segment that describes the image data. Of the others only the camera's marks count. */
function jpegSize(content: Buffer): Size | undefined {
  let at = 2;
  let isOnSide = false;
  while (at + 9 <= content.length && content[at] === 0xff) {
    const marker = content[at + 1] ?? 0;
    const describes = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (describes) {
      const [height, width] = [content.readUInt16BE(at + 5), content.readUInt16BE(at + 7)];
      return isOnSide ? { width: height, height: width } : { width, height };
    }
    const length = content.readUInt16BE(at + 2);
    try {
      if (marker === 0xe1) isOnSide ||= isTurned(content.subarray(at + 4, at + 2 + length));
    } catch {
      // Marks that can't be read turn nothing.
    }
    at += 2 + length;
  }
  return undefined;
}
