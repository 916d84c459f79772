import { notAllowed, notFound } from '../calls/errors';
import { Reply } from '../calls/reply';
import type { Services } from './services';

const SHOWN_IN_PLACE = /^(image\/(png|jpeg|gif|webp)|audio\/|video\/)/;

export function addUploads({ calls }: Services) {
  calls.rest('GET /file-upload/:id/:name', ({ workspace, user, path }) => {
    const upload = workspace.uploads.get(path.id ?? '');
    if (!upload) throw notFound();
    if (!workspace.rooms.mayRead(upload.rid, user)) throw notAllowed();
    const place = SHOWN_IN_PLACE.test(upload.type) ? 'inline' : 'attachment';
    return new Reply(
      200,
      {
        'Content-Type': upload.type,
        'Content-Disposition': `${place}; filename*=UTF-8''${encodeURIComponent(upload.name)}`,
        'Cache-Control': 'private, max-age=86400',
      },
      upload.content,
    );
  });
}
