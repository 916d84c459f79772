import { setTimeout as wait } from 'node:timers/promises';

import { createPhone, type Options, type Phone, type SharedItem } from './device/phone';
import type { View } from './device/screen';
import { describeFault } from './faults';

/** Looks, not seconds: a busy machine takes longer over each, and the app over its answer. */
const LOOKS = 1500;
const PAUSE = 20;

const isDisabled = (view: View | null): boolean =>
  !!view && (!!view.props.accessibilityState?.disabled || isDisabled(view.parent));

/** Somebody who holds a phone: waits for what shows, and stops at the first fault. */
export class User {
  phone: Phone;

  constructor(private options: Options) {
    this.phone = this.start();
  }

  private start(launch: Partial<Options> = {}): Phone {
    const storage = this.phone?.storage ?? this.options.storage;
    const phone = createPhone({ ...this.options, ...launch, storage });
    if (phone.shared) phone.start('halvoraShare', { items: phone.shared });
    else phone.start('ZentrelRN');
    return phone;
  }

  /** Ends the app, as the system may at any time, and starts it anew, also by a link or a notification. */
  restart(launch?: Pick<Options, 'launchLink' | 'launchNotification'>) {
    this.phone.close();
    this.phone = this.start(launch);
  }

  /** Shares something from another app: whoever uses the window that opens, beside the app and on the same storage. */
  share(shared: SharedItem[]): User {
    return new User({ ...this.options, storage: this.phone.storage, shared });
  }

  /** Presses a key of a hardware keyboard that the app listens for. */
  async pressKey(input: string, modifiers: { command?: boolean; alternate?: boolean } = {}) {
    const { phone } = this;
    const press = { input, command: false, alternate: false, ...modifiers };
    await this.waitFor(`somebody who hears ${JSON.stringify(press)}`, () =>
      phone.keyCommands.some(
        (each) =>
          each.input === input && each.command === press.command && each.alternate === press.alternate,
      ),
    );
    phone.guard(() =>
      phone.global.expo.modules.KeyCommands.emit('press', phone.copy({ ...press, time: performance.now() })),
    )();
    this.check();
  }

  /** Throws the first fault, with its place in the sources. */
  check() {
    const { faults, screen, platform } = this.phone;
    if (faults.length) throw new Error(describeFault(faults[0], platform));
    if (screen.find('crash-view')) throw new Error('The app shows its error screen');
  }

  async waitFor<T>(
    what: string,
    look: () => T | undefined | false | Promise<T | undefined | false>,
  ): Promise<T> {
    for (let looks = 0; looks < LOOKS; looks++) {
      this.check();
      const found = await look();
      if (found) return found;
      await wait(PAUSE);
    }
    const texts = this.phone.screen.texts().join(' / ');
    throw new Error(`Waited in vain for ${what}. On the screen: ${texts.slice(0, 500)}`);
  }

  /** Waits for the topmost view with this text, test id or label. */
  see(name: string): Promise<View> {
    return this.waitFor(`"${name}"`, () => this.phone.screen.find(name));
  }

  async press(name: string, duration?: number) {
    const view = await this.waitFor(`"${name}" to press`, () => {
      const found = this.phone.screen.find(name);
      return found && !isDisabled(found) && found;
    });
    await this.phone.screen.press(view, duration);
    this.check();
  }

  async type(name: string, text: string) {
    this.phone.screen.type(await this.see(name), text);
    this.check();
  }

  /** From the very first start to the list of rooms. */
  async logIn() {
    await this.press('同意并继续');
    await this.enter('demo');
    await this.see('room-list-view');
  }

  async enter(username: string, password = 'halvora-demo') {
    await this.press('Halvora号登录');
    await this.type('login-view-email', username);
    await this.type('login-view-password', password);
    await this.press('登录');
  }
}
