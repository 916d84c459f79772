/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, call, signIn, start, stop } from '../test-client';

afterEach(stop);

const { rooms } = findSeed('demo')();
/**
 * A name that the seed lacks would give an empty id and show only as failing uploads.
 */
const rid = rooms.named('mist-hardware')?._id ?? '';

async function upload(parts: Record<string, string | File>, user = 'demo') {
  const form = new FormData();
  for (const [name, value] of Object.entries(parts)) form.append(name, value);
  // Response encodes the form as multipart and puts the boundary into its content type. That
  // header has to travel with the body, or the server cannot take the parts apart.
  const encoded = new Response(form);
  const { headers } = await signIn(user);
  const body = Buffer.from(await encoded.arrayBuffer());
  const type = encoded.headers.get('content-type') ?? '';
  // The body is sent as a string, so this helper suits text contents only; arbitrary bytes would
  // not survive the conversion.
  return call(`POST rooms.upload/${rid}`, body.toString(), { ...headers, 'Content-Type': type });
}
/**
 * The bare percent sign is deliberate input: in an address it must become 100%25.txt, or decoding
 * it fails.
 */
const text = (content: string, type = 'text/plain') => new File([content], '100%.txt', { type });

it('posts a file with its description into a thread, and serves it whole and in parts', async () => {
  await start();
  const { message: head } = await act('muhan', 'POST chat.sendMessage', { message: { rid, msg: '照片' } });
  const { body } = await upload({ file: text('0123456789'), description: '说明', tmid: head._id });
  const [attachment] = body.message.attachments;
  expect(body.message).toMatchObject({ tmid: head._id, msg: '', file: { name: '100%.txt' } });
  expect(attachment).toMatchObject({ description: '说明', title: '100%.txt' });

  const { headers } = await signIn('demo');
  const read = (Range?: string) =>
    call(`GET ${attachment.title_link}`, undefined, { ...headers, ...(Range && { Range }) });
  expect(await read()).toMatchObject({ status: 200, body: '0123456789' });
  // Both ends of a range count, so 2-4 is three bytes of the ten.
  expect(await read('bytes=2-4')).toMatchObject({
    status: 206,
    body: '234',
    headers: { 'content-range': 'bytes 2-4/10' },
  });
  expect((await read('bytes=-3')).body).toBe('789');
  // The last byte has index 9, so a range from 10 on has nothing to give.
  expect((await read('bytes=10-')).status).toBe(416);
});

// Columns: the type sent, the type served, and whether the browser shows or downloads it. SVG
// keeps its type but is downloaded, since it can carry scripts.
it.each([
  ['audio/mpeg, text/html', 'application/octet-stream', 'attachment'],
  ['text/javascript', 'application/octet-stream', 'attachment'],
  ['image/svg+xml', 'image/svg+xml', 'attachment'],
  ['image/png', 'image/png', 'inline'],
])('serves a file that is called "%s" so that it runs nothing', async (type, served, place) => {
  await start();
  const { body } = await upload({ file: text('<script>', type) });
  const { headers } = await signIn('demo');
  const answer = await call(`GET ${body.message.attachments[0].title_link}`, undefined, headers);
  expect(answer.headers).toMatchObject({
    'content-type': served,
    'content-disposition': expect.stringMatching(`^${place};`),
    'content-security-policy': 'sandbox',
    'x-content-type-options': 'nosniff',
  });
});

it('holds to the size and the types that the workspace allows', async () => {
  await start();
  await call('POST /_control/settings', {
    FileUpload_MaxFileSize: 100,
    FileUpload_MediaTypeWhiteList: 'application/pdf, image/*',
  });
  const result = async (file: File) => (await upload({ file })).body.errorType;
  expect(await result(text('no'))).toBe('error-invalid-file-type');
  // The type is allowed here, so only the size, 101 against 100, can be the reason.
  expect(await result(text('x'.repeat(101), 'image/png'))).toBe('error-file-too-large');
  expect(await result(text('ok', 'image/png'))).toBeUndefined();
  // Type and size would both pass, so the refusal is due to the user.
  expect((await upload({ file: text('foreign', 'image/png') }, 'second')).body.success).toBe(false);
});
