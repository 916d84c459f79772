import { keyValueStore } from './keyValueStore';

const KEY = 'launchLinkIsSpent';

/** Phones go on naming the link that opened the app when that restarts itself. This notes that it has done its work. */
export const spentLink = {
  note: () => keyValueStore.setItem(KEY, 'true'),
  forget: () => keyValueStore.removeItem(KEY),

  /** Holds for one start: the next may come by a link of its own. */
  async take(): Promise<boolean> {
    if (!(await keyValueStore.getItem(KEY))) return false;
    await spentLink.forget();
    return true;
  },
};
