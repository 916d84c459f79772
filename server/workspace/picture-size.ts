/** Width and height of a picture, as far as its first bytes tell them: clients keep its place while it loads. */
export function pictureSize(content: Buffer): { width: number; height: number } | undefined {
  if (content.length < 24) return undefined;
  if (content.toString('latin1', 1, 4) === 'PNG') {
    return { width: content.readUInt32BE(16), height: content.readUInt32BE(20) };
  }
  if (content.toString('latin1', 0, 3) === 'GIF') {
    return { width: content.readUInt16LE(6), height: content.readUInt16LE(8) };
  }
  return content.readUInt16BE(0) === 0xffd8 ? jpegSize(content) : undefined;
}

/** The size stands in the first segment that describes the image data; all others are passed over. */
function jpegSize(content: Buffer): { width: number; height: number } | undefined {
  let at = 2;
  while (at + 9 <= content.length && content[at] === 0xff) {
    const marker = content[at + 1] ?? 0;
    const describes = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (describes) return { width: content.readUInt16BE(at + 7), height: content.readUInt16BE(at + 5) };
    at += 2 + content.readUInt16BE(at + 2);
  }
  return undefined;
}
