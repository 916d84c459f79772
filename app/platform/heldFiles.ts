// A page of a browser may end at any moment, and others are open beside it. What it keeps lies in a folder that it holds by a
// lock, which ends with the page.

const ROOT = 'kept/';

/** Files that an earlier release kept lie in none. */
const folderOf = (path: string) => path.split('/', 2).join('/');

const held = new Map<string, Promise<void>>();

export const heldFiles = {
  ROOT,

  /** Has no other page take the files of this one's folder for left ones, as long as it is open. */
  hold(path: string): Promise<void> {
    const folder = folderOf(path);
    const holding =
      held.get(folder) ??
      new Promise<void>((resolve) => {
        const keep = () => {
          resolve();
          return new Promise(() => {});
        };
        navigator.locks.request(folder, { mode: 'shared' }, keep).catch(() => resolve());
      });
    held.set(folder, holding);
    return holding;
  },

  /** Those of these paths that no open page holds. */
  async findLeft(paths: string[]): Promise<string[]> {
    const locks = await navigator.locks.query();
    const folders = new Set(locks.held?.map(({ name }) => name));
    return paths.filter((path) => !folders.has(folderOf(path)));
  },
};
