import { files } from './files';
import type { KeptFile } from './files.types';
import type { Pickers } from './pickers.types';

type Wanted = { accept?: string; isMultiple?: boolean; capture?: 'environment' };

/** Where a browser has no camera of its own to open, it lets the user choose a file. */
async function pick({ accept = '', isMultiple = false, capture }: Wanted): Promise<KeptFile[] | undefined> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = isMultiple;
  if (capture) input.setAttribute('capture', capture);
  input.hidden = true;
  // Some browsers drop the answer of an input that is in no page.
  document.body.append(input);
  try {
    const chosen = await new Promise<File[]>((resolve) => {
      input.addEventListener('change', () => resolve([...(input.files ?? [])]));
      input.addEventListener('cancel', () => resolve([]));
      input.click();
    });
    if (chosen.length === 0) return undefined;
    return await Promise.all(chosen.map((content) => files.keep({ uri: '', content })));
  } finally {
    input.remove();
  }
}

export const pickers: Pickers = {
  takePhoto: async () => (await pick({ accept: 'image/*', capture: 'environment' }))?.[0],
  takeVideo: async () => (await pick({ accept: 'video/*', capture: 'environment' }))?.[0],
  chooseFromLibrary: () => pick({ accept: 'image/*,video/*', isMultiple: true }),
  chooseFiles: () => pick({ isMultiple: true }),
};
