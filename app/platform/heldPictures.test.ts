/** @jest-environment node */
import { guardLogin } from './guardLogin';
import { heldPictures } from './heldPictures';

jest.mock('./guardLogin');

/**
 * A timer runs only after the waiting microtasks, among them the one in which a picture that was
 * let go is removed or put to rest.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

let made = 0;
const revoked: string[] = [];
// Each address is made only once, so an equal source proves that nothing was loaded anew.
URL.createObjectURL = () => `blob:${++made}`;
URL.revokeObjectURL = (source) => void revoked.push(source);

const fetching = jest.spyOn(globalThis, 'fetch');
/**
 * Gives a function rather than a response, because the body of a response can be read only once
 * and each fetch needs its own.
 */
const answer =
  (size: number, status = 200) =>
  async () =>
    new Response(new Uint8Array(size), { status, headers: { 'Content-Type': 'image/png' } });

/**
 * The default callback is a new function at each call. Holders are kept in a set, so one shared
 * function would count as a single holder.
 */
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
  // Clearing revokes what still rests from the test before, so the list is emptied only
  // afterwards. Pictures that are still held outlive this, which is why a test needs addresses
  // that no earlier one has left held.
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
        // Rejects on abort as the real `fetch` does; otherwise the load would stay pending for
        // ever.
        init!.signal!.addEventListener('abort', () => reject(init!.signal!.reason));
      }),
  );
  const letGo = hold('b');
  const { signal } = fetching.mock.calls[0]![1]!;
  letGo();
  // Taken up again before the microtask of the first release runs: that finds a holder and leaves
  // the load alone.
  const letGoAgain = hold('b');
  await settle();
  expect(signal!.aborted).toBe(false);
  letGoAgain();
  await settle();
  expect(signal!.aborted).toBe(true);
  // An aborted load returns before the fallback to the plain address, which is where the guard is
  // called.
  expect(guardLogin).not.toHaveBeenCalled();
  fetching.mockImplementation(answer(10));
  expect(await lookAt('b')).toMatch(/^blob:/);
});

it('lets go of those that were left the longest ago when there are too many, and of none that is shown', async () => {
  // Two of these rest within the 32 MB limit at 24, a third makes 36. The picture that stays held
  // isn't counted.
  fetching.mockImplementation(answer(12 * 1024 * 1024));
  hold('shown');
  const sources = [await lookAt('1'), await lookAt('2')];
  // Looking at it again moves it behind "2" in the order of release, so "2" is the first to go.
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
  // Both had a source and were shown, but neither was lasting: one for its status 404, the other
  // because it was given up. So they are revoked on release instead of resting.
  expect(revoked).toHaveLength(2);
  expect(await lookAt('c')).not.toBe(refused);
  await lookAt('d');
  expect(fetching).toHaveBeenCalledTimes(4);
});

it('loads anew what the browser has lost from memory, and leaves on the screen what does not come', async () => {
  const resting = await lookAt('resting');
  const onCome = jest.fn();
  const letGo = ['drawn', 'offline'].map((address) => hold(address, onCome));
  await settle();
  const [drawn, offline] = ['drawn', 'offline'].map(heldPictures.find);
  fetching.mockImplementation(async (address) => {
    if (address === 'offline') throw new TypeError('Load failed');
    return answer(10)();
  });
  heldPictures.loadAnew();
  await settle();
  expect(heldPictures.find('drawn')).not.toBe(drawn);
  // Two calls for the first loads and one for "drawn". The failed load of "offline" returns
  // without telling anyone, as its old blob: source still stands.
  expect(onCome).toHaveBeenCalledTimes(3);
  expect(heldPictures.find('offline')).toBe(offline);
  expect(await lookAt('resting')).not.toBe(resting);
  letGo.forEach((end) => end());
});

it('keeps nothing of whoever has left: at once what rests, and the others when they are let go', async () => {
  const rested = await lookAt('e');
  const letGo = hold('f');
  await settle();
  const source = heldPictures.find('f');
  heldPictures.clear();
  // "f" is only marked as not lasting here, since a holder still shows it; its release then
  // removes it.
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
  // The failed load left the address itself as the source, and such a picture rests like any
  // other. So the second look finds it without a fetch.
  expect(fetching).toHaveBeenCalledTimes(1);

  // There was no network: the browser couldn't show it either.
  const letGo = hold(address);
  // Giving up ends that: the picture is no longer lasting, its release removes it, and the next
  // look begins anew.
  heldPictures.giveUp(address);
  letGo();
  await settle();
  fetching.mockImplementation(answer(10));
  expect(await lookAt(address)).toMatch(/^blob:/);
});

describe('where the browser shows what the page failed to read', () => {
  const address = (number: number) => `https://a.example/file-upload/${number}/a.png?zn_token=secret`;
  const fail = async () => Promise.reject(new TypeError('Failed to fetch'));
  /** A server that answers, with files that can be read or not. */
  const serve = (readFile: () => Promise<Response>) =>
    fetching.mockImplementation((asked) =>
      String(asked).includes('/file-upload/') ? readFile() : answer(0)(),
    );

  /** Shows a picture that the page can't read at first. */
  async function show(number: number) {
    const letGo = hold(address(number));
    await settle();
    // Confirming starts the second attempt: first the origin is asked, then the file once more.
    // Only a failure of the file after an answer of the origin marks the folder as unreadable.
    heldPictures.confirm(address(number));
    await settle();
    return letGo;
  }

  it('leaves all others there to the browser at once when the page is refused again', async () => {
    serve(fail);
    const letGoFirst = await show(1);
    letGoFirst();
    // Forgets the calls so far but keeps the implementation, so the next check counts only what
    // the second picture asks for.
    fetching.mockClear();
    expect(await lookAt(address(2))).toBe(address(2));
    expect(fetching).not.toHaveBeenCalled();
    // Other pictures, and other servers, are asked for.
    const avatar = 'https://a.example/avatar/a?zn_token=secret';
    serve(answer(10));
    expect(await lookAt(avatar)).toMatch(/^blob:/);
    // The avatar's success cleared only its own folder, so this one is still marked. The same path
    // on another host counts as another folder.
    expect(await lookAt(address(3))).toBe(address(3));
    expect(await lookAt(address(3).replace('a.example', 'b.example'))).toMatch(/^blob:/);

    // The browser can't show one either.
    const letGo = hold(address(4));
    // The source is the address itself here, so giving up also takes the mark from the folder, and
    // the next picture is fetched.
    heldPictures.giveUp(address(4));
    letGo();
    expect(await lookAt(address(5))).toMatch(/^blob:/);
  });

  it('reads them again once it may', async () => {
    serve(fail);
    const letGoFirst = await show(1);
    serve(answer(10));
    const letGoSecond = await show(2);
    // Confirmed less than 60 seconds after the refusal, it isn't asked for again, although the
    // server would now let it be read.
    expect(heldPictures.find(address(2))).toBe(address(2));
    // Exactly 60 seconds on is enough, since only a shorter time holds the attempt back. Its
    // success takes the mark from the folder.
    const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
    const letGoThird = await show(3);
    now.mockRestore();
    expect(heldPictures.find(address(3))).toMatch(/^blob:/);
    expect(await lookAt(address(4))).toMatch(/^blob:/);
    [letGoFirst, letGoSecond, letGoThird].forEach((letGo) => letGo());
  });

  it('reads it after all when only the network was away, and the others too', async () => {
    // Only the first fetch fails. The origin and the second attempt get the usual answer, so the
    // folder is never marked.
    fetching.mockImplementationOnce(fail);
    const letGo = await show(1);
    expect(heldPictures.find(address(1))).toMatch(/^blob:/);
    letGo();
    expect(await lookAt(address(2))).toMatch(/^blob:/);
  });

  it('takes nothing for refused while the network is away: the browser may have kept what it shows', async () => {
    fetching.mockImplementation(fail);
    // The origin can't be reached either, so the folder stays unmarked and the picture is only
    // made not lasting. After its release, both addresses are fetched afresh.
    const letGo = await show(1);
    letGo();
    await settle();
    serve(answer(10));
    expect(await lookAt(address(2))).toMatch(/^blob:/);
    expect(await lookAt(address(1))).toMatch(/^blob:/);
  });
});
