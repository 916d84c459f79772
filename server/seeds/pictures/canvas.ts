import { crc32, deflateSync } from 'node:zlib';

// Looked up once, since they run for every point of a picture.
const { abs, hypot, max, min } = Math;

export type Colour = [red: number, green: number, blue: number];
/** Distance of a point to the edge of a shape in pixels, negative inside. */
type Shape = (x: number, y: number) => number;

export const circle =
  (cx: number, cy: number, radius: number): Shape =>
  (x, y) =>
    hypot(x - cx, y - cy) - radius;

export const box =
  (left: number, top: number, width: number, height: number, corner = 0): Shape =>
  (x, y) => {
    const dx = abs(x - left - width / 2) - width / 2 + corner;
    const dy = abs(y - top - height / 2) - height / 2 + corner;
    return hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - corner;
  };

/** Everything below a line of the given height. */
export const below =
  (line: (x: number) => number): Shape =>
  (x, y) =>
    line(x) - y;

export function line(x1: number, y1: number, x2: number, y2: number, thickness: number): Shape {
  const dx = x2 - x1;
  const dy = y2 - y1;
  const square = dx * dx + dy * dy;
  return (x, y) => {
    const part = min(max(((x - x1) * dx + (y - y1) * dy) / square, 0), 1);
    return hypot(x - x1 - part * dx, y - y1 - part * dy) - thickness / 2;
  };
}

const TILE = 16;
/** From the middle of a tile to its corner, with room for shapes that only estimate their distance. */
const REACH = TILE * 1.5;

/** A small painter of flat shapes, enough for pictures that need no file in the repository. */
export class Canvas {
  private pixels: Buffer;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.pixels = Buffer.alloc(width * height * 3);
  }

  gradient(top: Colour, bottom: Colour): this {
    for (let y = 0; y < this.height; y++) {
      const colour = mix(top, bottom, y / this.height);
      for (let x = 0; x < this.width; x++) this.blend(x, y, colour, 1);
    }
    return this;
  }

  /** A softness of 1 gives a clean edge, more a glow. */
  fill(shape: Shape, colour: Colour, softness = 1, strength = 1): this {
    for (let top = 0; top < this.height; top += TILE) {
      for (let left = 0; left < this.width; left += TILE) {
        // Most of the picture lies far from the shape.
        if (shape(left + TILE / 2, top + TILE / 2) > softness / 2 + REACH) continue;
        for (let y = top; y < min(top + TILE, this.height); y++) {
          for (let x = left; x < min(left + TILE, this.width); x++) {
            const cover = min(max(0.5 - shape(x, y) / softness, 0), 1);
            if (cover > 0) this.blend(x, y, colour, cover * strength);
          }
        }
      }
    }
    return this;
  }

  private blend(x: number, y: number, colour: Colour, cover: number) {
    const at = (y * this.width + x) * 3;
    for (let part = 0; part < 3; part++) {
      const before = this.pixels[at + part] ?? 0;
      this.pixels[at + part] = before + ((colour[part] ?? 0) - before) * cover;
    }
  }

  png(): Buffer {
    const header = Buffer.alloc(13);
    header.writeUInt32BE(this.width, 0);
    header.writeUInt32BE(this.height, 4);
    header.set([8, 2], 8);
    const row = this.width * 3;
    const rows = Buffer.alloc((row + 1) * this.height);
    for (let y = 0; y < this.height; y++) this.pixels.copy(rows, y * (row + 1) + 1, y * row, (y + 1) * row);
    return Buffer.concat([
      Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
      chunk('IHDR', header),
      chunk('IDAT', deflateSync(rows)),
      chunk('IEND', Buffer.alloc(0)),
    ]);
  }
}

function mix(from: Colour, to: Colour, part: number): Colour {
  const between = (index: 0 | 1 | 2) => from[index] + (to[index] - from[index]) * part;
  return [between(0), between(1), between(2)];
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}
