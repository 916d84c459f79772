/*
 * Takes files into a room as messages and serves them again, whole or in part. An upload passes
 * the room's checks and the workspace's limits before it is stored, and is then posted with an
 * attachment that links to it. Downloads check access to the upload's room anew, choose headers by
 * type and leave the byte range to `part`.
 */
import { harmlessType } from '../../app/platform/harmlessType';
import { joinedRoom } from '../calls/access';
import { CallError, notAllowed, notFound } from '../calls/errors';
import { uploadHeaders, Reply } from '../calls/reply';
import { post } from '../live/posting';
import { pictureSize } from '../workspace/picture-size';
import type { Workspace } from '../workspace/workspace';
import { requireWritable, threadIn } from './messages';
import type { Services } from './services';

const SHOWN_IN_PLACE = /^(image|audio|video)\//;
/**
 * Matches a single range only; a list such as bytes=0-1,4-5 does not match and gets the whole
 * file.
 */
const RANGE = /^bytes=(\d*)-(\d*)$/;

export function addUploads(services: Services) {
  const { calls } = services;

  calls.rest('POST rooms.upload/:rid', async ({ workspace, user, path, body }) => {
    const { room, subscription } = joinedRoom(workspace, user, path.rid);
    // Files go in clear into encrypted rooms too.
    requireWritable(workspace, room, subscription, true);
    const { file, description, tmid } = body;
    // A form field can also arrive as plain text, which has no size or type to check.
    if (!(file instanceof File)) throw new CallError('error-invalid-file', 'The file is missing');
    requireAllowed(workspace, file);

    // Comes before storing, so a thread that is refused leaves no upload behind.
    const thread = threadIn(workspace, room, tmid);
    const content = Buffer.from(await file.arrayBuffer());
    const upload = workspace.uploads.add(room, user, {
      name: file.name,
      type: file.type || 'application/octet-stream',
      content,
      dimensions: file.type.startsWith('image/') ? pictureSize(content) : undefined,
    });
    const message = post(services, workspace, room, user, {
      msg: '',
      file: { _id: upload._id, name: upload.name, type: upload.type },
      attachments: [workspace.uploads.attachment(upload, String(description ?? ''))],
      ...(thread && { tmid: thread }),
    });
    return { message };
  });

  calls.rest('GET /file-upload/:id/:name', ({ workspace, user, path, headers }) => {
    const upload = workspace.uploads.get(path.id ?? '');
    if (!upload) throw notFound();
    if (!workspace.rooms.mayRead(upload.rid, user)) throw notAllowed();
    // Types without a harmless form become an empty text here and are downloaded rather than
    // shown.
    const place = SHOWN_IN_PLACE.test(harmlessType(upload.type) ?? '') ? 'inline' : 'attachment';
    return part(upload.content, headers.range, {
      ...uploadHeaders(upload.type),
      'Content-Disposition': `${place}; filename*=UTF-8''${encodeURIComponent(upload.name)}`,
      'Cache-Control': 'private, max-age=86400',
      'Accept-Ranges': 'bytes',
    });
  });
}

/** The workspace sets how large files may be (-1: as large as they like) and of which types. */
function requireAllowed({ settings }: Workspace, { size, type }: File) {
  const largest = Number(settings.get('FileUpload_MaxFileSize')?.value ?? -1);
  // A file of exactly the limit passes, and a limit of 0 lets only empty files through.
  if (largest >= 0 && size > largest) {
    throw new CallError('error-file-too-large', `File exceeds allowed size of ${largest} bytes`);
  }
  const allowed = String(settings.get('FileUpload_MediaTypeWhiteList')?.value ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean);
  const fits = (entry: string) =>
    entry.endsWith('/*') ? type.startsWith(entry.slice(0, -1)) : entry === type;
  if (allowed.length > 0 && !allowed.some(fits)) {
    throw new CallError('error-invalid-file-type', 'File type is not accepted');
  }
}

/** Players ask for the piece they need next, above all after a jump. */
function part(content: Buffer, range: string | undefined, headers: Record<string, string>): Reply {
  const [, from = '', to = ''] = RANGE.exec(range ?? '') ?? [];
  if (!from && !to) return new Reply(200, headers, content);
  const { length } = content;
  // Without a start, the end counts back from the close of the file: -3 of 10 bytes starts at 7,
  // and -20 at 0.
  const first = from ? Number(from) : Math.max(length - Number(to), 0);
  const last = from && to ? Math.min(Number(to), length - 1) : length - 1;
  // Of 10 bytes, "10-" gives first 10 and last 9, hence 416; so does a reversed range such as 5-2.
  if (first > last) return new Reply(416, { 'Content-Range': `bytes */${length}` }, '');
  // `subarray` leaves out its end index, while the header's last byte is included, hence the + 1.
  return new Reply(
    206,
    { ...headers, 'Content-Range': `bytes ${first}-${last}/${length}` },
    content.subarray(first, last + 1),
  );
}
