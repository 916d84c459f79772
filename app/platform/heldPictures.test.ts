/** @jest-environment node */
import { guardLogin } from './guardLogin';
import { heldPictures } from './heldPictures';

jest.mock('./guardLogin');

const settle = () => new Promise((resolve) => setTimeout(resolve));

let made = 0;
const revoked: string[] = [];
URL.createObjectURL = () => `blob:${++made}`;
URL.revokeObjectURL = (source) => void revoked.push(source);

const fetching = jest.spyOn(globalThis, 'fetch');
const answer =
  (size: number, status = 200) =>
  async () =>
    new Response(new Uint8Array(size), { status, headers: { 'Content-Type': 'image/png' } });

const hold = (address: string, onCome = () => {}) => heldPictures.hold({ address }, onCome);

/** Shows a picture, and goes on. */
async function lookAt(address: string) {
  const letGo = hold(address);
  await settle();
  const source = heldPictures.find(address)!;
  letGo();
  await settle();
  return source;
}

beforeEach(() => {
  heldPictures.clear();
  revoked.length = 0;
  fetching.mockReset().mockImplementation(answer(10));
});

it('loads a picture once for all who show it, and has it at once for whoever comes back', async () => {
  const onCome = jest.fn();
  const holders = [hold('a', onCome), hold('a')];
  await settle();
  expect(onCome).toHaveBeenCalledTimes(1);
  const source = heldPictures.find('a');
  expect(source).toMatch(/^blob:/);
  holders.forEach((letGo) => letGo());
  await settle();
  expect(heldPictures.find('a')).toBe(source);
  expect(await lookAt('a')).toBe(source);
  expect(fetching).toHaveBeenCalledTimes(1);
});

it('ends what is still loading when nobody waits for it any more, but not for a view that is drawn anew', async () => {
  fetching.mockImplementation(
    (_, init) =>
      new Promise((_, reject) => {
        init!.signal!.addEventListener('abort', () => reject(init!.signal!.reason));
      }),
  );
  const letGo = hold('b');
  const { signal } = fetching.mock.calls[0]![1]!;
  letGo();
  const letGoAgain = hold('b');
  await settle();
  expect(signal!.aborted).toBe(false);
  letGoAgain();
  await settle();
  expect(signal!.aborted).toBe(true);
  expect(guardLogin).not.toHaveBeenCalled();
  fetching.mockImplementation(answer(10));
  expect(await lookAt('b')).toMatch(/^blob:/);
});

it('lets go of those that were left the longest ago when there are too many, and of none that is shown', async () => {
  fetching.mockImplementation(answer(12 * 1024 * 1024));
  hold('shown');
  const sources = [await lookAt('1'), await lookAt('2')];
  await lookAt('1');
  expect(revoked).toEqual([]);
  await lookAt('3');
  expect(revoked).toEqual([sources[1]]);
  expect(heldPictures.find('1')).toBe(sources[0]);
  expect(heldPictures.find('shown')).toBeTruthy();
});

it('loads anew what the server refused and what could not be shown', async () => {
  fetching.mockImplementationOnce(answer(10, 404));
  const refused = await lookAt('c');
  const broken = hold('d');
  await settle();
  heldPictures.giveUp('d');
  broken();
  await settle();
  expect(revoked).toHaveLength(2);
  expect(await lookAt('c')).not.toBe(refused);
  await lookAt('d');
  expect(fetching).toHaveBeenCalledTimes(4);
});

it('keeps nothing of whoever has left: at once what rests, and the others when they are let go', async () => {
  const rested = await lookAt('e');
  const letGo = hold('f');
  await settle();
  const source = heldPictures.find('f');
  heldPictures.clear();
  expect(revoked).toEqual([rested]);
  expect(heldPictures.find('f')).toBe(source);
  letGo();
  await settle();
  expect(revoked).toEqual([rested, source]);
});

it('leaves to the browser what the page may not read, without asking again, and guards it', async () => {
  fetching.mockRejectedValue(new TypeError('Failed to fetch'));
  expect(guardLogin).not.toHaveBeenCalled();
  const address = 'https://a.example/a.png?zn_token=secret';
  expect(await lookAt(address)).toBe(address);
  expect(guardLogin).toHaveBeenCalled();
  expect(await lookAt(address)).toBe(address);
  expect(fetching).toHaveBeenCalledTimes(1);

  // There was no network: the browser couldn't show it either.
  const letGo = hold(address);
  heldPictures.giveUp(address);
  letGo();
  await settle();
  fetching.mockImplementation(answer(10));
  expect(await lookAt(address)).toMatch(/^blob:/);
});
