/**
 * Runs in the page itself, ahead of the app: where the app's own files are missing, as when an update has taken their
 * place, nobody else could help. The build puts it into the page.
 */

type Texts = [
  broken: string,
  restart: string,
  offline: string,
  again: string,
  elsewhere: string,
  outdated: string,
  withoutWebAssembly: string,
];

/**
 * In the words of each language: what went wrong and a way on, first of the app, then of the network, then of other pages. Last
 * what is wrong with the browser.
 */
declare const TEXTS: Record<string, Texts>;

/** Stands from a start that was given up until one succeeds. */
const NOTE = 'loadedAnew';

/** Scripts that didn't come, or not whole. */
const failed: string[] = [];

/**
 * Asks for the page past the browser's own copy, and replaces that. So too for what has failed: some servers answer with a page
 * where a file is missing, and the browser keeps it as the file.
 */
async function isReachable(): Promise<boolean> {
  try {
    const answers = await Promise.all(
      [location.href, ...failed].map(async (address) => {
        const answer = await fetch(address, { cache: 'reload' });
        await answer.text();
        return answer.ok;
      }),
    );
    return answers[0]!;
  } catch {
    return false;
  }
}

function isFirstTime(): boolean {
  try {
    const isNoted = sessionStorage.getItem(NOTE);
    sessionStorage.setItem(NOTE, 'yes');
    return !isNoted;
  } catch {
    // Without a note, the page might load anew for ever.
    return false;
  }
}

function findTexts() {
  let chosen: string | null = null;
  try {
    chosen = localStorage.getItem('language');
  } catch {
    // The browser's languages tell as well.
  }
  const known = Object.keys(TEXTS);
  const [language] = [chosen, ...navigator.languages, 'zh-CN'].flatMap(
    (tag) =>
      known.find((name) => name === tag) ??
      known.find((name) => name.split('-')[0] === tag?.split('-')[0]) ??
      [],
  );
  return TEXTS[language!]!;
}

function write(words: string) {
  const text = document.createElement('p');
  text.dir = 'auto';
  text.textContent = words;
  return text;
}

function offer(splash: HTMLElement, isOnline: boolean) {
  const [broken, restart, offline, again] = findTexts();
  const text = write(isOnline ? broken : offline);
  const button = document.createElement('button');
  button.dir = 'auto';
  button.textContent = isOnline ? restart : again;
  button.onclick = async () => {
    button.disabled = true;
    // Without a network the browser would put a page of its own in this one's place.
    if (await isReachable()) location.reload();
    else button.disabled = false;
  };
  splash.append(text, button);
}

/** File handles that a worker needn't wait for can't be seen from here. Each browser got them with one of these, or before. */
function isOutdated() {
  try {
    new RegExp('(?<=Safari 16.4)');
  } catch {
    return true;
  }
  const hasFiles = !isSecureContext || 'getDirectory' in navigator.storage;
  return !hasFiles || !CSS.supports('height', '1dvh');
}

function hasWebAssembly() {
  try {
    // An empty one. What forbids it says so only now.
    return !!new WebAssembly.Module(Uint8Array.of(0, 97, 115, 109, 1, 0, 0, 0));
  } catch {
    return false;
  }
}

/** Why the app can't run in this browser. */
function findObstacle(): string | undefined {
  const [, , , , , outdated, withoutWebAssembly] = findTexts();
  if (isOutdated()) return outdated;
  return hasWebAssembly() ? undefined : withoutWebAssembly;
}

const obstacle = findObstacle();
if (obstacle) {
  // Half of the app would run, and give another reason for its end.
  const policy = document.createElement('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = "script-src 'none'";
  document.head.append(policy);
}

async function giveUp() {
  // Once the app shows, it tells of its troubles itself.
  const splash = document.getElementById('splash');
  if (!splash) return;
  // From here on the app doesn't find it, and can't uncover what has only half begun.
  splash.removeAttribute('id');
  if (obstacle) return splash.append(write(obstacle));
  const isOnline = await isReachable();
  if (isOnline && isFirstTime()) location.reload();
  else offer(splash, isOnline);
}

function noteFailure(file: string | undefined) {
  if (file?.startsWith(`${location.origin}/_expo/`)) failed.push(file);
}

// What fails is a script that didn't come, that isn't one, or that lacks another.
const onError = ({ target, filename }: ErrorEvent) =>
  noteFailure(target instanceof HTMLScriptElement ? target.src : filename);
window.addEventListener('error', onError, true);
document.addEventListener('DOMContentLoaded', () => {
  // All that the page names has run by now. Later errors are the app's own.
  window.removeEventListener('error', onError, true);
  if (failed.length || obstacle) void giveUp();
});
// The app tells of a further one that it can't do without. That is a worker's, of which no browser says in the page what failed.
window.addEventListener('missingpiece', () => {
  const fetched = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  for (const { name, initiatorType } of fetched) if (initiatorType === 'other') noteFailure(name);
  void giveUp();
});

/** Who has what the start waits for. */
async function findHolder(): Promise<string | undefined> {
  const { held = [], pending = [] } = await navigator.locks.query();
  const isAwaited = ({ name }: LockInfo) =>
    name!.startsWith('ahp:') && pending.some((lock) => lock.name === name);
  return held.find(isAwaited)?.clientId;
}

const LOOKING_PAUSE = 1000;
/** Between two looks others may have had the file, and given it back. */
const MOST_LOOKS = 4;

// Pages take turns with the database's files. One that was put to sleep in the midst of its turn can't give them back: only the
// user can wake or close it.
let holder: string | undefined;
let looks = 0;
let hint: HTMLElement | undefined;
const looking = setInterval(async () => {
  const splash = document.getElementById('splash');
  if (!splash || !navigator.locks) return clearInterval(looking);
  const found = await findHolder();
  looks = found && found === holder ? looks + 1 : 0;
  holder = found;
  if (looks < MOST_LOOKS) hint?.remove();
  else if (!hint?.isConnected) splash.append((hint = write(findTexts()[4])));
}, LOOKING_PAUSE);
