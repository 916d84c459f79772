import { Failure } from './failure';
import { files } from './files';
import type { KeptFile } from './files.types';
import type { Pickers } from './pickers.types';

type Wanted = { accept?: string; isMultiple?: boolean; capture?: 'environment' };

const AVATAR_SIZE = 512;
const AVATAR_QUALITY = 0.8;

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

async function pick(wanted: Wanted): Promise<KeptFile[] | undefined> {
  const chosen = await choose(wanted);
  if (chosen.length === 0) return undefined;
  return Promise.all(chosen.map((content) => files.keep({ uri: '', content })));
}

/** The middle of a picture. */
async function cropToSquare(file: File): Promise<string> {
  const picture = await createImageBitmap(file).catch(() => {
    throw new Failure('Picture_unreadable');
  });
  const side = Math.min(picture.width, picture.height);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = Math.min(side, AVATAR_SIZE);
  const context = canvas.getContext('2d')!;
  // JPEG has no transparency: without a ground it turns black.
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  const [left, top] = [(picture.width - side) / 2, (picture.height - side) / 2];
  context.drawImage(picture, left, top, side, side, 0, 0, canvas.width, canvas.height);
  picture.close();
  return canvas.toDataURL('image/jpeg', AVATAR_QUALITY);
}

export const pickers: Pickers = {
  takePhoto: async () => (await pick({ accept: 'image/*', capture: 'environment' }))?.[0],
  takeVideo: async () => (await pick({ accept: 'video/*', capture: 'environment' }))?.[0],
  chooseFromLibrary: () => pick({ accept: 'image/*,video/*', isMultiple: true }),
  async chooseAvatar() {
    const [file] = await choose({ accept: 'image/*' });
    return file && cropToSquare(file);
  },
  chooseFiles: () => pick({ isMultiple: true }),
};
