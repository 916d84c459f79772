/*
 * Draws the pictures used in conversations from code and hands them out as PNG data with a file
 * name and size. A key leads to a scene, whose draw function paints a fresh canvas; the result is
 * then kept in a map for later calls. Within a scene the order of fills is the order of layers,
 * since each fill blends over what is already there.
 */
import { below, box, Canvas, circle, line, type Colour } from './canvas';

interface Scene {
  name: string;
  width: number;
  height: number;
  /**
   * Has to cover the whole canvas, which starts out black; each scene does so with a gradient
   * first.
   */
  draw: (canvas: Canvas) => Canvas;
}

const WARM: Colour = [255, 214, 140];
const WOOD: Colour = [158, 112, 78];

const scenes: Record<string, Scene> = {
  hills: {
    name: '山顶日出.png',
    width: 800,
    height: 533,
    // The glow has radius 150 and softness 220, so it is full within 40 pixels of the centre and
    // gone at 260. The ridges come after it, from far to near, and each hides what lies below its
    // line.
    draw: (canvas) =>
      canvas
        .gradient([74, 104, 156], [255, 196, 140])
        .fill(circle(560, 250, 150), [255, 226, 170], 220, 0.7)
        .fill(circle(560, 250, 38), [255, 244, 214], 2)
        .fill(
          below((x) => 330 - 46 * Math.sin(x / 120) - 18 * Math.sin(x / 41)),
          [146, 134, 160],
        )
        .fill(
          below((x) => 385 - 40 * Math.sin(x / 90 + 2) - 12 * Math.sin(x / 29)),
          [96, 98, 128],
        )
        .fill(
          below((x) => 455 - 30 * Math.sin(x / 140 + 4) - 9 * Math.sin(x / 23)),
          [48, 58, 82],
        ),
  },
  lamp: {
    name: '晨雾灯样机.png',
    width: 720,
    height: 900,
    // The table is painted over the glow, and the round head over the top of the stem, which
    // starts at 470 while the head reaches down to 512.
    draw: (canvas) =>
      canvas
        .gradient([58, 66, 84], [96, 92, 98])
        .fill(circle(360, 380, 280), WARM, 420, 0.65)
        .fill(box(0, 700, 720, 200), WOOD)
        .fill(box(0, 700, 720, 8), [186, 138, 98])
        .fill(box(330, 470, 60, 200, 12), [226, 226, 222])
        .fill(box(250, 660, 220, 44, 20), [238, 238, 234])
        .fill(circle(360, 380, 132), [255, 240, 208], 3)
        .fill(circle(330, 345, 70), [255, 252, 240], 90, 0.8),
  },
  lunch: {
    name: '今日午饭.png',
    width: 800,
    height: 600,
    draw: (canvas) =>
      canvas
        .gradient([214, 188, 152], [190, 160, 122])
        .fill(circle(408, 316, 230), [120, 92, 66], 40, 0.5)
        .fill(circle(400, 300, 222), [246, 246, 242])
        .fill(circle(400, 300, 188), [196, 92, 50])
        .fill(circle(400, 300, 180), [216, 122, 66], 60, 0.8)
        .fill(box(290, 240, 120, 34, 16), [250, 232, 190])
        .fill(box(310, 282, 140, 30, 15), [248, 226, 180])
        .fill(box(280, 324, 130, 32, 16), [250, 232, 190])
        .fill(circle(480, 250, 46), [252, 250, 240])
        .fill(circle(480, 250, 24), [250, 178, 60], 3)
        .fill(circle(470, 372, 14), [88, 146, 70])
        .fill(circle(500, 350, 11), [104, 164, 80])
        .fill(circle(442, 402, 12), [88, 146, 70])
        .fill(line(640, 60, 700, 560, 11), [92, 58, 40])
        .fill(line(672, 56, 736, 552, 11), [92, 58, 40]),
  },
  chart: {
    name: '预约人数.png',
    width: 800,
    height: 500,
    draw: (canvas) => {
      canvas.gradient([255, 255, 255], [250, 251, 252]);
      for (let y = 90; y <= 410; y += 80) canvas.fill(line(60, y, 750, y, 1), [222, 226, 230]);
      // Heights in pixels, measured up from the base line at 410: the last bar, 306, has its top
      // at 104, just below the highest grid line at 90.
      [60, 84, 76, 118, 152, 190, 244, 306].forEach((height, index) => {
        const colour: Colour = index === 7 ? [8, 193, 92] : [150, 206, 176];
        canvas.fill(box(86 + index * 82, 410 - height, 50, height, 5), colour);
      });
      // Comes last so that the axis lies over the rounded feet of the bars.
      return canvas.fill(line(60, 411, 750, 411, 2), [120, 128, 136]);
    },
  },
  shelves: {
    name: '仓库货架.png',
    width: 800,
    height: 600,
    draw: (canvas) => {
      canvas.gradient([206, 212, 218], [166, 172, 180]).fill(box(0, 520, 800, 80), [128, 132, 138]);
      for (let shelf = 0; shelf < 3; shelf++) {
        // The three boards lie at 190, 355 and 520.
        const floor = 190 + shelf * 165;
        for (let place = 0; place < 7; place++) {
          // Looks irregular but is the same on each run, from 70 to 114, which fits between two
          // boards. Shelf 1, place 2 gives 70 + 127 % 45 = 107.
          const height = 70 + ((place * 37 + shelf * 53) % 45);
          const left = 66 + place * 97;
          // At most 21, taken from all three channels alike, so boxes differ in brightness.
          const shade = (place * 13 + shelf * 7) % 22;
          canvas
            .fill(box(left, floor - height, 86, height, 2), [196 - shade, 152 - shade, 104 - shade])
            .fill(box(left + 36, floor - height, 14, height), [222, 196, 150]);
        }
        canvas.fill(box(40, floor, 720, 14), [52, 96, 150]);
      }
      return canvas.fill(box(40, 40, 14, 500), [40, 76, 122]).fill(box(746, 40, 14, 500), [40, 76, 122]);
    },
  },
  cat: {
    name: '豆包在睡觉.png',
    width: 700,
    height: 525,
    // The ears come before the head, which covers their lower ends; the stripes come last, on top
    // of the body.
    draw: (canvas) =>
      canvas
        .gradient([238, 226, 210], [222, 204, 182])
        .fill(box(60, 330, 580, 150, 70), [122, 146, 166])
        .fill(circle(390, 320, 120), [232, 156, 84])
        .fill(circle(300, 340, 96), [236, 164, 92])
        .fill(line(234, 250, 246, 306, 34), [228, 148, 76])
        .fill(line(322, 240, 304, 300, 34), [228, 148, 76])
        .fill(circle(272, 322, 72), [240, 172, 104])
        .fill(line(420, 420, 560, 392, 36), [224, 142, 70])
        .fill(line(236, 322, 256, 326, 5), [92, 56, 36])
        .fill(line(282, 328, 302, 324, 5), [92, 56, 36])
        .fill(circle(268, 346, 7), [196, 96, 88])
        .fill(line(370, 214, 380, 262, 14), [210, 126, 60])
        .fill(line(414, 206, 420, 258, 14), [210, 126, 60])
        .fill(line(456, 224, 452, 268, 14), [210, 126, 60]),
  },
};

interface Picture {
  name: string;
  content: Buffer;
  /**
   * The same size the canvas was made with. Uploads take these fields over by spreading them, so
   * their names matter there too.
   */
  dimensions: { width: number; height: number };
}

/** Names of all pictures, by the keys under which conversations use them. */
export const pictureNames = Object.fromEntries(Object.entries(scenes).map(([key, { name }]) => [key, name]));

const drawn = new Map<string, Picture>();

/** For places that take nothing but an address. */
export const pictureAddress = (key: string) =>
  `data:image/png;base64,${pictures(key).content.toString('base64')}`;

/** A picture by its name in conversations; each is drawn once. */
export function pictures(key: string): Picture {
  const present = drawn.get(key);
  // Callers share this one object, so a change to its content would show up wherever the picture
  // is used.
  if (present) return present;
  const scene = scenes[key];
  if (!scene) throw new Error(`There is no picture "${key}"`);
  const { name, width, height, draw } = scene;
  const picture = { name, content: draw(new Canvas(width, height)).png(), dimensions: { width, height } };
  drawn.set(key, picture);
  return picture;
}
