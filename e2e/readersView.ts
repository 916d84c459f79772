import type { Page } from '@playwright/test';

/** Browsers round. */
export const ROUNDED = 2;
export const PATIENCE = 12_000;
/** Nothing has moved for so many milliseconds. */
const REST = 250;

type Row = { id: string; top: number; height: number };
export type View = {
  /** In view, from top to bottom. */
  rows: Row[];
  height: number;
  /** How far it is to the end, and to the beginning. */
  below: number;
  above: number;
  isLive: boolean;
};

/** Runs in the page: what its reader sees of the room. */
function look(): View | undefined {
  const isShown = (element: Element) => element.getClientRects().length > 0;
  const area = [...document.querySelectorAll('[data-testid="room-view-messages"]')].findLast(isShown);
  const list = [...(area?.querySelectorAll('div') ?? [])].find(
    (element) => getComputedStyle(element).overflowY === 'auto',
  );
  if (!area || !list) return undefined;
  const { top: begin, height } = list.getBoundingClientRect();
  const rows = [...list.querySelectorAll<HTMLElement>('[data-testid^="message-"]')]
    .filter(({ dataset }) => /^message-\w{17,}$/.test(dataset.testid!))
    .map((row) => {
      const { top, height } = row.getBoundingClientRect();
      return { id: row.dataset.testid!.slice(8), top: top - begin, height };
    })
    .filter(({ top, height: own }) => top + own > 0 && top < height)
    .sort((one, other) => one.top - other.top);
  return {
    rows,
    height,
    below: list.scrollHeight - list.clientHeight - list.scrollTop,
    above: list.scrollTop,
    isLive: !area.querySelector('[data-testid="nav-jump-to-bottom"]'),
  };
}

/** Runs in the page: notes where a message is painted in each frame. */
export function follow(id: string) {
  const tops: number[] = [];
  Reflect.set(window, 'painted', tops);
  const note = () => {
    if (Reflect.get(window, 'painted') !== tops) return;
    const rows = [...document.querySelectorAll(`[data-testid="message-${id}"]`)];
    const row = rows.find((each) => each.getClientRects().length > 0);
    tops.push(row ? row.getBoundingClientRect().top : NaN);
    requestAnimationFrame(() => setTimeout(note));
  };
  note();
}

export const findMiddle = ({ rows, height }: View) =>
  rows.toSorted(
    (one, other) =>
      Math.abs(one.top + one.height / 2 - height / 2) - Math.abs(other.top + other.height / 2 - height / 2),
  )[0];

/** What is in view once nothing moves any more. */
export async function rest(page: Page): Promise<View> {
  const begin = Date.now();
  let last = '';
  let since = begin;
  for (;;) {
    const view = await page.evaluate(look);
    const now = JSON.stringify(view?.rows);
    if (now !== last) [last, since] = [now, Date.now()];
    else if (view?.rows.length && Date.now() - since > REST) return view;
    if (Date.now() - begin > PATIENCE) throw new Error(`It does not come to rest: ${now}`);
    await page.waitForTimeout(30);
  }
}
