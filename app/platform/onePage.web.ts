import type { BeginApp, RunInOnePage } from './onePage.types';
import { isShareWindow } from './shareWindow';
import { system } from './system';

// The browser knows by itself which pages are alive, but not that one sleeps, as those that were left do in Safari. Such a page
// would keep its jobs for as long as it isn't looked at again. It is known by not answering.

const ASKING_PAUSE = 500;
/** A page may be too busy to answer for some seconds. */
const MOST_UNANSWERED = 10;

type Word = { job: string; isAtWork: boolean };

const atWork = new Set<string>();
let channel: BroadcastChannel | undefined;

/** Opened at its first use: Firefox refuses it where the site may store nothing, and the app has to start to say so. */
function getChannel() {
  if (!channel) {
    channel = new BroadcastChannel('one-page');
    channel.addEventListener('message', ({ data: { job, isAtWork } }: MessageEvent<Word>) => {
      if (!isAtWork && atWork.has(job)) say({ job, isAtWork: true });
    });
  }
  return channel;
}

const say = (word: Word) => getChannel().postMessage(word);

/** Takes a job from a page that sleeps, so that those who wait for it have their turn. Answers how to end that. */
function watchForSleep(job: string) {
  let unanswered = 0;
  const hear = ({ data }: MessageEvent<Word>) => {
    if (data.job === job && data.isAtWork) unanswered = 0;
  };
  const ask = () => {
    // A channel doesn't hear itself.
    if (atWork.has(job)) return;
    say({ job, isAtWork: false });
    if (++unanswered < MOST_UNANSWERED) return;
    unanswered = 0;
    void navigator.locks.request(job, { steal: true }, () => {});
  };
  getChannel().addEventListener('message', hear);
  const timer = setInterval(ask, ASKING_PAUSE);
  return () => {
    clearInterval(timer);
    getChannel().removeEventListener('message', hear);
  };
}

export const runInOnePage: RunInOnePage = async (name, job) => {
  const stopWatching = watchForSleep(name);
  const running: { work?: ReturnType<typeof job> } = {};
  try {
    return await navigator.locks.request(name, () => {
      stopWatching();
      atWork.add(name);
      say({ job: name, isAtWork: true });
      running.work = job(() => {}).finally(() => {
        atWork.delete(name);
        running.work = undefined;
      });
      return running.work;
    });
  } catch (error) {
    if (!running.work) throw error;
    // This page has slept, and another one has done the job since. What was typed is noted as it ends, save in the share
    // window, which therefore stays.
    if (isShareWindow()) return running.work;
    system.restartApp();
    return new Promise(() => {});
  } finally {
    stopWatching();
  }
};

export const beginApp: BeginApp = () => {};
