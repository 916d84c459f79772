import { Failure } from './failure';
import { files } from './files';
import type { KeptFile } from './files.types';
import type { Pickers } from './pickers.types';

type Wanted = { accept?: string; isMultiple?: boolean; capture?: 'environment' };

const AVATAR_SIZE = 512;
/** Enough to read a page in it; some browsers also draw nothing much larger. */
const PHOTO_SIZE = 3072;
const QUALITY = 0.8;

/** Where a browser has no camera of its own to open, it lets the user choose a file. */
async function choose({ accept = '', isMultiple = false, capture }: Wanted): Promise<File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = isMultiple;
  if (capture) input.setAttribute('capture', capture);
  input.hidden = true;
  // Some browsers drop the answer of an input that is in no page.
  document.body.append(input);
  try {
    return await new Promise<File[]>((resolve) => {
      input.addEventListener('change', () => resolve([...(input.files ?? [])]));
      input.addEventListener('cancel', () => resolve([]));
      input.click();
    });
  } finally {
    input.remove();
  }
}

const keep = (content: File) => files.keep({ uri: '', content });

async function pick(wanted: Wanted): Promise<KeptFile[] | undefined> {
  const chosen = await choose(wanted);
  return chosen.length > 0 ? Promise.all(chosen.map(keep)) : undefined;
}

type Part = { left: number; top: number; width: number; height: number };

/** Draws a part of a picture, no larger than that. */
function draw(picture: ImageBitmap, { left, top, width, height }: Part, size: number): HTMLCanvasElement {
  const scale = Math.min(1, size / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const context = canvas.getContext('2d')!;
  // JPEG has no transparency: without a ground it turns black.
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, left, top, width, height, 0, 0, canvas.width, canvas.height);
  picture.close();
  return canvas;
}

/** The middle of a picture. */
async function cropToSquare(file: File): Promise<string> {
  const picture = await createImageBitmap(file).catch(() => {
    throw new Failure('Picture_unreadable');
  });
  const side = Math.min(picture.width, picture.height);
  const [left, top] = [(picture.width - side) / 2, (picture.height - side) / 2];
  const canvas = draw(picture, { left, top, width: side, height: side }, AVATAR_SIZE);
  return canvas.toDataURL('image/jpeg', QUALITY);
}

/** Cameras write photos several times as large as a chat needs, or takes. */
async function compress(photo: File): Promise<File> {
  const picture = await createImageBitmap(photo).catch(() => undefined);
  if (!picture) return photo;
  const { width, height } = picture;
  const canvas = draw(picture, { left: 0, top: 0, width, height }, PHOTO_SIZE);
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', QUALITY));
  if (!content || content.size >= photo.size) return photo;
  return new File([content], photo.name.replace(/\.\w+$/, '.jpg'), { type: content.type });
}

export const pickers: Pickers = {
  async takePhoto() {
    const [photo] = await choose({ accept: 'image/*', capture: 'environment' });
    return photo && keep(await compress(photo));
  },
  takeVideo: async () => (await pick({ accept: 'video/*', capture: 'environment' }))?.[0],
  // A page waits for the camera, or its user chooses a file.
  findTaken: async () => undefined,
  chooseFromLibrary: () => pick({ accept: 'image/*,video/*', isMultiple: true }),
  async chooseAvatar() {
    const [file] = await choose({ accept: 'image/*' });
    return file && cropToSquare(file);
  },
  chooseFiles: () => pick({ isMultiple: true }),
};
