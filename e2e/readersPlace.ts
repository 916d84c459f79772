/*
 * Plays the steps of a reader's walk in a real page and measures after them whether the reader was
 * moved against their will. `run` resets the server, opens a fresh context and hands each step to
 * `Walk.take`, which sends it to one of four judges: `stay` for what must not move the reader,
 * `read` for their own scrolling, `jump` for what leads to a message, and `send`. Each compares
 * the view kept from the step before with a new one, so steps depend on their order. The first
 * failure ends the walk; `undefined` means that all is well.
 */
import type { Browser, Page } from '@playwright/test';

import type { Chance, Failure, Step } from '../app/sync/models/chance';
import type { ChatServer } from './fixtures';
import { openNotification } from './notifications';
import { LEADING, PANELS, SCREENS, SENDING } from './readersDeeds';
import { findMiddle, follow, PATIENCE, rest, ROUNDED, type View } from './readersView';
import { composer } from './room';
import { signIn } from './signIn';

// One reader in a room, by random steps: they read and jump in every way, send, open what there is and come back, while
// another writes, reacts, edits and deletes, and the line breaks. Whatever they look at stays where it is, and whoever is at
// the newest message stays there, also when that is their own.

const HISTORY = 260;
/** What comes at once is shown together. */
const TOLD_AFTER = 800;
/**
 * Spent in addition to `TOLD_AFTER` when the line comes back: `line back` is measured after 7800
 * ms at the earliest.
 */
const CAUGHT_UP_AFTER = 7000;

type Message = { _id: string; msg: string; u: { username: string } };

class Walk {
  private rid = '';
  /**
   * What the walk last asked of the line with a `line` step. Steps that need the server to answer
   * are left out while it is false.
   */
  private isOnline = true;
  /**
   * Shared by what the user sends and what the colleague says, so each gets a number of its own:
   * "我 1", then "新 2".
   */
  private count = 0;
  /**
   * The view as last measured, and what the next step is compared with. Whatever moves the list
   * has to call `rest()` before it returns, or the following step is blamed for the move. It is
   * unset until `begin` is through.
   */
  private view!: View;

  constructor(
    private page: Page,
    private server: ChatServer,
  ) {}

  /**
   * Prepares the room before the user signs in, so the app meets a long history at once instead of
   * watching it grow. Nothing may be taken before this has ended, since `rid` and `view` are set
   * here.
   */
  async begin() {
    const { server, page } = this;
    const { group } = await server.act<{ group: { _id: string } }>('second', 'POST groups.create', {
      name: 'reading',
      members: ['demo'],
    });
    this.rid = group._id;
    // Messages 0, 3 and 6 have one line, the other six have four, so a wrong guess at heights
    // shows. They are written one after another to keep their order.
    for (let number = 0; number < 9; number++) await this.write(number % 3 ? '高\n高\n高\n高' : '低');
    await server.control('POST', 'fill', { rid: this.rid, count: HISTORY });
    await signIn(page);
    await openNotification(page, { rid: this.rid, type: 'p', name: 'reading', messageId: '' });
    await composer(page).waitFor();
    await page.waitForTimeout(TOLD_AFTER);
    await this.rest();
  }

  get place() {
    const { rows, above, below } = this.view;
    return `${rows.length} messages in view, ${above} above, ${below} below`;
  }

  private write(msg: string) {
    return this.server.act('second', 'POST chat.sendMessage', { message: { rid: this.rid, msg } });
  }

  /**
   * Gives the room's messages from the oldest to the newest, so callers count from the end with
   * `at(-1)`. Entries without text or author are dropped, as they can't be searched for or changed
   * in their author's name.
   */
  private async readMessages() {
    const params = { roomId: this.rid, count: 1000 };
    const { messages } = await this.server.act<{ messages: Message[] }>('demo', 'GET groups.history', params);
    return messages.filter(({ msg, u }) => msg && u).reverse();
  }

  private async rest() {
    return (this.view = await rest(this.page));
  }

  /** Whatever happens, the reader's place is where it was. */
  private async stay(
    act: () => Promise<unknown>,
    { changed, isCovered }: { changed?: string; isCovered?: boolean } = {},
  ): Promise<Failure | undefined> {
    // Has to be taken before `act`, as `rest()` below puts a new view in its place.
    const before = this.view;
    const isAtEnd = before.below <= ROUNDED && before.isLive;
    // A message that is about to change or vanish can't serve as the mark by which the others are
    // measured.
    const middle = findMiddle({ ...before, rows: before.rows.filter(({ id }) => id !== changed) });
    // Without a row to measure by, `act` is not even called and the step counts as passed.
    if (!middle) return undefined;
    // Started before `act`, so that the first position noted is the one from before the change;
    // the notes are read from `window.painted` further down.
    await this.page.evaluate(follow, middle.id);
    await act();
    await this.page.waitForTimeout(TOLD_AFTER);
    const after = await this.rest();
    // At the end, rows are meant to rise as new ones come, so the mark's position says nothing and
    // just the distance to the end counts.
    if (isAtEnd)
      return after.below > ROUNDED ? { kind: 'left the newest', detail: `${after.below} below` } : undefined;
    const now = after.rows.find(({ id }) => id === middle.id);
    if (!now) return { kind: 'taken away', detail: `${after.below} below, ${after.above} above` };
    // What changes its height before the reader's eyes moves something.
    const isInView = before.rows.some(({ id }) => id === changed);
    if (isInView) return undefined;
    // Where room is given back near the end, there is nothing below to fill it.
    const pushed = Math.max(0, after.height - before.height - before.below);
    const moved = now.top - middle.top - pushed;
    if (Math.abs(moved) > ROUNDED) return { kind: 'moved', detail: `by ${moved}` };
    if (isCovered) return undefined;
    const painted = await this.page.evaluate<number[]>('window.painted');
    // The farthest that the row strayed from where it was first painted. Tops of 100, 100, 160 and
    // 100 give 60: it ended in place, but the reader saw it jump. With no notes at all this is
    // -Infinity, which passes.
    const most = Math.max(...painted.map((top) => Math.abs(top - painted[0]!)));
    return most <= pushed + ROUNDED
      ? undefined
      : { kind: 'flickered', detail: `by ${most}: ${[...new Set(painted)]}` };
  }

  /** The user sends something, which is the newest message in view then. */
  private async send(kind: string): Promise<Failure | undefined> {
    // Kept under other names, because the view is measured again below and both are compared.
    const { below: left, isLive: wasLive, rows: before } = this.view;
    const { id } = findMiddle(this.view)!;
    const go = () => SENDING[kind]!(this.page, `我 ${++this.count}`, this.findRow());
    // Of the kinds in `SENDING`, only a reply is missing from `LEADING`. Sent from further up, it
    // must leave the reader there; the message it answers may change its height and so is no mark.
    if ((left > ROUNDED || !wasLive) && !LEADING.includes(kind))
      return this.stay(go, { changed: kind === 'reply' ? id : undefined, isCovered: true });
    await go();
    await this.page.waitForTimeout(TOLD_AFTER);
    const { below, isLive, rows } = await this.rest();
    // Being at the end is not enough: if the last row is still the one from before, the message
    // never appeared. Two empty views count as a failure too.
    return below > ROUNDED || !isLive || rows.at(-1)?.id === before.at(-1)?.id
      ? { kind: 'sent out of view', detail: `${below} below` }
      : undefined;
  }

  /** The message that the reader looks at. */
  private findRow() {
    return this.page.getByTestId(`message-${findMiddle(this.view)!.id}`).last();
  }

  /** The reader goes up, or down with a negative distance, and is not taken back. */
  private async read(distance: number, go: () => Promise<unknown>): Promise<Failure | undefined> {
    const { above, below } = this.view;
    const middle = findMiddle(this.view);
    await go();
    await this.rest();
    // Going down is not judged, but the view above has been renewed for the next step.
    if (distance < 0) return undefined;
    // What was in view tells more than the way to the end, where rows are measured only now.
    const now = this.view.rows.find(({ id }) => id === middle?.id);
    // A row that stood at 200 and now stands at 500 has risen by 300 in this sense: older messages
    // came in above it. If it left the view, the growth of what lies below stands in for it.
    const risen = now ? now.top - middle!.top : this.view.below - below;
    // Half is enough, and no more than there was above: a distance of 300 with 1000 above asks for
    // 150, with 40 above for 20. A distance of 0 forbids just being taken down.
    return risen < Math.min(distance, above) / 2
      ? { kind: 'taken to the newest', detail: `was ${below} above it, is ${this.view.below}` }
      : undefined;
  }

  /** Leads to a message, which then stands in view. */
  private async jump(id: string, press: () => Promise<unknown>): Promise<Failure | undefined> {
    await press();
    const row = this.page.getByTestId('room-view-messages').getByTestId(`message-${id}`);
    // A wait that runs out is no error here. The view measured afterwards decides, and gives a
    // failure with distances instead of a bare timeout.
    await row
      .filter({ visible: true })
      .waitFor({ timeout: PATIENCE })
      .catch(() => {});
    await this.page.waitForTimeout(400);
    await this.rest();
    const place = this.view.rows.find((each) => each.id === id);
    if (!place)
      return { kind: 'not led there', detail: `${this.view.below} below, ${this.view.above} above` };
    // In a view 600 high, a row 60 high with its top at 280 has its middle at 310 and is off by
    // 10. At either end of the list it can't be brought to the middle, so there the distance is
    // not held against it.
    const off = Math.abs(place.top + place.height / 2 - this.view.height / 2);
    const isHeld = this.view.above <= ROUNDED || this.view.below <= ROUNDED;
    return off > 60 && !isHeld ? { kind: 'not in the middle', detail: `off by ${off}` } : undefined;
  }

  private async touch(distance: number) {
    const finger = await this.page.context().newCDPSession(this.page);
    const x = this.page.viewportSize()!.width - 190;
    // At the end of a touch the protocol wants an empty list of points, hence the optional `y`.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x, y }] });
    await touch('touchStart', 400);
    // Ten even parts, as a finger moves: a distance of 300 goes by 430 and 460 to 700. Moving down
    // brings older messages into view, which makes the distance positive for `read`.
    for (let part = 1; part <= 10; part++) await touch('touchMove', 400 + (distance * part) / 10);
    // The finger rests before it is lifted, so that the list is not flung on beyond the distance.
    await this.page.waitForTimeout(150);
    await touch('touchEnd');
    await finger.detach();
  }

  async take([name, value = '', panel = '']: Step): Promise<Failure | undefined> {
    const { page, server, rid } = this;
    // An absent value gives 0 and a word gives NaN; the steps whose value is a word use `value`
    // itself.
    const amount = Number(value);
    const list = page.getByTestId('room-view-messages').filter({ visible: true });
    switch (name) {
      case 'wheel':
        await list.hover();
        // Positive amounts mean up towards older messages in all reading steps, whereas the wheel
        // counts down as positive, hence the sign.
        return this.read(amount, () => page.mouse.wheel(0, -amount));
      case 'drag':
        return this.read(amount, () => this.touch(amount));
      case 'scroll':
        return this.read(amount, () =>
          list.evaluate((area, distance) => {
            const all = [...area.querySelectorAll('div')];
            // The test id stands on an element around the area that scrolls, so the first `div`
            // within that has its own scrolling is looked up by its computed style.
            all.find((each) => getComputedStyle(each).overflowY === 'auto')!.scrollTop -= distance;
          }, amount),
        );
      case 'tab':
        // From below, the first such step may lead down.
        return this.read(-1, async () => {
          // Going backwards from the composer leads the focus into the messages above it.
          await composer(page).focus();
          for (let times = 0; times < amount; times++) await page.keyboard.press('Shift+Tab');
        });
      case 'page':
        // PageUp has to lift the view by at least 25, half of 50, or half of what there was above.
        // PageDown goes unjudged by its negative distance.
        return this.read(value === 'PageUp' ? 50 : -1, async () => {
          // The key acts where the focus is, so it is put on the row being read, or on the part of
          // it that takes focus. Without `preventScroll` the focusing could move the list itself
          // and be taken for the work of the key.
          await this.findRow().evaluate((row) => {
            const button = row.matches('[tabindex]') ? row : row.querySelector('[tabindex]');
            (button as HTMLElement).focus({ preventScroll: true });
          });
          await page.keyboard.press(value);
        });
      case 'into':
        // The pattern takes ids of at least 17 word characters, which keeps out
        // `message-attachment` and the `message-thread-button-` ids.
        return this.read(0, () =>
          list
            .getByTestId(/^message-\w{17,}$/)
            .first()
            .evaluate((row) => row.scrollIntoView()),
        );
      case 'newest': {
        const button = page.getByTestId('nav-jump-to-bottom').filter({ visible: true });
        // No button means that there is nowhere to lead to, so the step is passed over.
        if (!(await button.isVisible())) return undefined;
        await button.click();
        await page.waitForTimeout(300);
        await this.rest();
        return this.view.below > ROUNDED
          ? { kind: 'not at the newest', detail: `${this.view.below} below` }
          : undefined;
      }
      case 'say': {
        const text = `新 ${++this.count}`;
        const burst = { as: 'second', rid, count: amount, over: amount * 20, text };
        return this.stay(() => server.control('POST', 'burst', burst));
      }
      case 'write':
        return this.stay(() => composer(page).pressSequentially('字'.repeat(amount)));
      case 'send':
        // No file leaves without a line.
        if (!this.isOnline && ['picture', 'file'].includes(value)) return undefined;
        return this.send(value);
      case 'open': {
        const toggle = PANELS[value]!;
        // Each part runs only if the one before gave no failure: open the panel, let a message
        // come while it is open, close it. All three must leave the reader in place.
        return (
          (await this.stay(() => toggle(page, true))) ??
          (await this.stay(() => this.write('好'))) ??
          (await this.stay(() => toggle(page, false)))
        );
      }
      case 'leave': {
        // In haste, when something has only just closed.
        const toggle = PANELS[panel];
        // The message comes while another screen covers the room, so the list has to take it in
        // unseen. Without a panel the calls on `toggle` do nothing. What is painted meanwhile is
        // not judged, just the place after coming back.
        const leave = async () => {
          await toggle?.(page, true);
          if (toggle) await page.waitForTimeout(TOLD_AFTER);
          await toggle?.(page, false);
          await SCREENS[value]!(page);
          await page.waitForTimeout(TOLD_AFTER);
          await this.write('好');
          await page.goBack();
        };
        return this.stay(leave, { isCovered: true });
      }
      case 'slow': {
        // The rate is a factor: 8 makes the page's processor eight times slower. The session is
        // left open, unlike that in `touch`, so that the slowness lasts for the steps that follow.
        const browser = await page.context().newCDPSession(page);
        await browser.send('Emulation.setCPUThrottlingRate', { rate: amount });
        return undefined;
      }
      case 'line':
        // Skips what would change nothing: "back" while online and "cut" while offline.
        if ((value === 'back') === this.isOnline) return undefined;
        // Set before `stay`, as the function given to it reads the new value to choose between
        // restoring and cutting.
        this.isOnline = value === 'back';
        return this.stay(async () => {
          await server.control('POST', 'sockets', { action: this.isOnline ? 'restore' : 'down' });
          // It asks for what it missed.
          if (this.isOnline) await page.waitForTimeout(CAUGHT_UP_AFTER);
        });
      case 'wake': {
        // A notification of the last message that came before the line was cut; the missed ones come only after it.
        const { _id } = (await this.readMessages()).at(-1)!;
        // The id is read before the line is cut, and the burst is sent after, so the page can't
        // know the messages that follow the one it is led to.
        await server.control('POST', 'sockets', { action: 'down' });
        await page.waitForTimeout(TOLD_AFTER);
        await server.control('POST', 'burst', { as: 'second', rid, count: amount, over: 0, text: '漏' });
        const failure = await this.jump(_id, () => {
          // Not awaited on purpose: the line comes back while the notification is being opened,
          // and the two must not disturb each other.
          void server.control('POST', 'sockets', { action: 'restore' });
          return openNotification(page, { rid, type: 'p', name: 'reading', messageId: _id });
        });
        await page.waitForTimeout(CAUGHT_UP_AFTER);
        await this.rest();
        // Looked at again after catching up, since the missed messages may drag the reader on from
        // a place that was reached correctly. A failure of the jump itself comes first.
        const isThere = this.view.rows.some(({ id }) => id === _id);
        return failure ?? (isThere ? undefined : { kind: 'taken on', detail: `${this.view.below} below` });
      }
      case 'react':
      case 'edit':
      case 'delete': {
        // From the newest on.
        const all = await this.readMessages();
        // 0 is the newest and 22 the twenty-third from the end. The remainder keeps a large number
        // within the room: with 10 messages, 25 becomes 5 and means the sixth newest.
        const { _id, u, msg } = all.at(-1 - (amount % all.length))!;
        const calls = {
          react: ['POST chat.react', { messageId: _id, emoji: ':yum:' }],
          edit: ['POST chat.update', { roomId: rid, msgId: _id, text: `${msg}\n改\n改` }],
          delete: ['POST chat.delete', { roomId: rid, msgId: _id }],
        } as const;
        const [call, params] = calls[name];
        // Done in the name of whoever wrote the message. It is passed as `changed`, so that its
        // own change of height isn't taken for a move of the reader.
        return this.stay(() => server.act(u.username, call, params), { changed: _id });
      }
      case 'notification':
      case 'search':
      case 'link': {
        // These lead to messages that may have to be fetched first, which a cut line would
        // prevent.
        if (!this.isOnline) return undefined;
        const all = await this.readMessages();
        const { _id, msg } = all.at(-1 - (amount % all.length))!;
        if (name === 'notification')
          return this.jump(_id, () =>
            openNotification(page, { rid, type: 'p', name: 'reading', messageId: _id }),
          );
        if (name === 'search') {
          // Without the link of a quote, which is not shown as text.
          const text = msg.split('\n')[0]!.replace(/^\[ \]\(\S+\) /, '');
          return this.jump(_id, async () => {
            await page.getByTestId('room-view-search').filter({ visible: true }).click();
            await page.getByTestId('search-message-view-input').fill(text);
            await page.keyboard.press('Enter');
            const hit = page.getByTestId('search-messages-view').getByTestId(`message-${_id}`);
            await hit.getByText(text).first().click({ timeout: PATIENCE });
          });
        }
        // Written by the reader, it leads to the newest first.
        const { message } = await server.act<{ message: Message }>('second', 'POST chat.sendMessage', {
          message: { rid, msg: `[ ](${server.url}/group/reading?msg=${_id}) 看这句` },
        });
        await page.waitForTimeout(300);
        // The link has just been posted at the end, so it can be pressed only from there. This
        // also renews the view from which the jump starts.
        await this.take(['newest']);
        const quote = page.getByTestId(`message-${message._id}`).last().getByTestId('message-attachment');
        return this.jump(_id, () => quote.first().click());
      }
      default:
        throw new Error(`There is no step "${name}"`);
    }
  }
}

const SIZES = { phone: { width: 390, height: 844 }, tablet: { width: 1280, height: 800 } };

/**
 * An entry that stands here several times comes up more often: `say` is 3 of these 19, and within
 * it '1' is half of the choices. `slow` is left to the written walks.
 */
const WAYS: ((chance: Chance) => Step)[] = [
  ({ pick }) => ['wheel', pick(['40', '300', '1500', '-300', '-3000'])],
  ({ pick }) => ['drag', pick(['60', '300', '-200'])],
  ({ pick }) => ['scroll', pick(['40', '300', '1500', '-300'])],
  ({ pick }) => ['tab', pick(['8', '20'])],
  ({ pick }) => ['page', pick(['PageUp', 'PageUp', 'PageDown'])],
  () => ['into'],
  () => ['newest'],
  ({ pick }) => ['say', pick(['1', '1', '3', '25'])],
  ({ pick }) => ['say', pick(['1', '1', '3', '25'])],
  ({ pick }) => ['say', pick(['1', '1', '3', '25'])],
  ({ pick }) => ['write', pick(['5', '30'])],
  ({ pick }) => ['line', pick(['cut', 'back', 'back'])],
  ({ pick }) => ['wake', pick(['1', '25'])],
  ({ below }) => ['react', `${below(60)}`],
  ({ below }) => ['edit', `${below(60)}`],
  ({ below }) => ['delete', `${below(60)}`],
  ({ below, pick }) => ['notification', `${below(pick([25, 60, HISTORY]))}`],
  ({ below, pick }) => ['search', `${below(pick([25, 60, HISTORY]))}`],
  ({ below, pick }) => ['link', `${below(pick([25, 60, HISTORY]))}`],
];

/** What one does oneself. A colleague always writes after it. */
const OWN_WAYS: typeof WAYS = [
  ({ pick }) => ['send', pick(Object.keys(SENDING))],
  ({ pick }) => ['send', pick(Object.keys(SENDING))],
  ({ pick }) => ['open', pick(Object.keys(PANELS))],
  ({ pick }) => ['leave', pick(Object.keys(SCREENS))],
  ({ pick }) => ['leave', pick(Object.keys(SCREENS)), pick(Object.keys(PANELS))],
];

/**
 * Plain words and a size, with nothing of the page or server in it, so a walk found by chance can
 * be repeated exactly as it was.
 */
type Sequence = { steps: Step[]; size: keyof typeof SIZES };

/** A reader's walk, as `explore` takes it. */
export const readersPlace = (browser: Browser, server: ChatServer) => ({
  usual: { size: 'phone' as const },
  // Of the three numbers that `below(3)` can give, 1 and 2 choose from `WAYS`, and 0 takes an own
  // deed with a colleague's message after it. Twelve rounds therefore make between 12 and 24
  // steps.
  generate: (chance: Chance): Sequence => ({
    size: chance.pick(['phone', 'phone', 'tablet']),
    steps: Array.from({ length: 12 }, (): Step[] =>
      chance.below(3) ? [chance.pick(WAYS)(chance)] : [chance.pick(OWN_WAYS)(chance), ['say', '1']],
    ).flat(),
  }),
  // The line is restored and the data reset first, since an earlier walk may have ended with the
  // line cut and its room left behind. With a context of its own, no login or stored message is
  // carried over either.
  async run({ steps, size }: Sequence, tell?: (text: string) => void): Promise<Failure | undefined> {
    await server.control('POST', 'sockets', { action: 'restore' });
    await server.control('POST', 'reset', { seed: 'demo' });
    const context = await browser.newContext({ viewport: SIZES[size] });
    try {
      const page = await context.newPage();
      // Longer than the waits that name `PATIENCE` themselves, so those run out first.
      page.setDefaultTimeout(2 * PATIENCE);
      const walk = new Walk(page, server);
      await walk.begin();
      // An error thrown by a step becomes a failure of the kind "stuck", which `explore` can treat
      // like any other. One thrown by `begin` is passed on, as no walk has taken place then.
      for (const step of steps) {
        // What can't be pressed, or never comes to rest.
        const failure = await walk
          .take(step)
          .catch(({ message }: Error) => ({ kind: 'stuck', detail: message }));
        // Told before the failure is returned, so the step that failed is in the account too.
        tell?.(`${step.join(' ')}: ${walk.place}`);
        if (failure) return { ...failure, detail: `${failure.detail}, at "${step.join(' ')}"` };
      }
      return undefined;
    } finally {
      // Also after a failure or an error, so that no page stays connected while the next walk
      // resets the server.
      await context.close();
    }
  },
});
