import { browser, endLife, loadPage, type PageLife } from '../browser';
import { live, sleep } from '../clock';
import { device, installNetwork } from './device';
import { URLS } from './Server';

export type App = typeof import('./testApp');
type Events = import('@/lib/appEvents').AppEvents;

/** As the welcome has it. */
const AGAIN_AFTER = 10_000;

/** The app on the one device, with what its screens do by themselves. */
export class Phone {
  life: PageLife = { isOver: true };
  app!: App;
  /** What waits for an answer of the user. */
  locks: Events['LOCAL_AUTHENTICATE'][] = [];
  choices: Events['CHANGE_PASSCODE'][] = [];
  questions: Events['TWO_FACTOR'][] = [];
  /** How many are open. */
  dialogs = 0;

  /** The login form is open. */
  isAtForm = false;
  private wasOutside = false;
  /** The file in the open preview. */
  private preview?: string;

  constructor(
    private readonly onAsked: (name: 'locks' | 'choices' | 'questions') => void,
    private readonly onChange: () => void,
  ) {}

  get isOn() {
    return !this.life.isOver;
  }
  get state() {
    return this.app.store.getState();
  }
  get isLocked() {
    return this.app.isLocked(this.state);
  }
  get isInside() {
    const { app, login } = this.state;
    return app.root === this.app.ROOT_INSIDE && !!login.user.token;
  }
  /** The user has the screens of one who isn't logged in. */
  get isOutside() {
    const { root } = this.state.app;
    return root === this.app.ROOT_OUTSIDE || root === this.app.ROOT_NEW_SERVER;
  }
  /** Nothing lies over the screens. */
  get isFree() {
    return this.isOn && !this.isLocked && !this.choices.length && !this.dialogs;
  }

  /** Lets the app do something, whose end nobody waits for. */
  start = (job: () => unknown) => {
    const run = async () => job();
    if (this.isOn)
      live(this.life, () => void run().catch((error) => browser.errors.add(`Not caught: ${error}`)));
  };
  dispatch = (action: Parameters<App['store']['dispatch']>[0]) =>
    this.start(() => this.app.store.dispatch(action));

  open() {
    const life: PageLife = { isOver: false };
    // What asks for it has ended by then.
    life.restart = () =>
      live(undefined, () => {
        if (this.life !== life) return;
        this.close();
        this.open();
      });
    this.life = life;
    this.app = live(life, () => loadPage<App>(life, () => require('./testApp')));
    installNetwork();
    device.handleOpen = this.app.handleOpen;
    const navigate = (name: string) => void (this.isAtForm ||= name === 'LoginView');
    Object.assign(this.app.NavigationService, { isMounted: () => true, navigate });
    live(life, () => this.listen());
    // As `useStartUp.ts`.
    this.start(async () => {
      await this.app.finishLogout();
      this.app.store.dispatch(this.app.appInit());
    });
  }

  close() {
    endLife(this.life);
    for (const socket of [...device.sockets]) device.sockets.delete(socket);
    this.locks = [];
    this.choices = [];
    this.questions = [];
    this.dialogs = 0;
    this.wasOutside = false;
    this.preview = undefined;
  }

  /** Has a file chosen that is not sent. */
  async choose(name: string) {
    const { path } = await this.app.files.keep({ uri: '', name });
    this.preview = path;
    if (!this.isInside) this.closePreview();
  }

  /** It takes its file along. */
  closePreview() {
    const { preview } = this;
    this.preview = undefined;
    if (preview) this.start(() => this.app.files.remove(preview));
  }

  private listen() {
    const { AppEventEmitter, serverRequest, store } = this.app;
    AppEventEmitter.on('LOCAL_AUTHENTICATE', (request) => this.ask('locks', request));
    AppEventEmitter.on('CHANGE_PASSCODE', (request) => this.ask('choices', request));
    AppEventEmitter.on('TWO_FACTOR', (request) => {
      request.ended.addEventListener('abort', () => {
        if (this.questions[0] === request) this.questions = [];
      });
      this.questions = [];
      this.ask('questions', request);
    });
    AppEventEmitter.on('NewServer', ({ server }) => this.dispatch(serverRequest(server)));
    let before = '';
    store.subscribe(() => {
      const { app, login, server } = store.getState();
      const isOpen = !this.isLocked;
      if (isOpen) this.locks = [];
      const place = `${isOpen} ${server.server} ${login.user.id}`;
      if (place !== before) this.leaveChoice(isOpen);
      before = place;
      const { isOutside } = this;
      if (!this.isInside) this.closePreview();
      if (isOutside && !this.wasOutside) {
        this.isAtForm = false;
        if (app.root === this.app.ROOT_OUTSIDE) this.welcome();
      }
      this.wasOutside = isOutside;
      this.onChange();
    });
  }

  private ask<Name extends 'locks' | 'choices' | 'questions'>(name: Name, request: this[Name][number]) {
    this[name] = [...this[name], request] as this[Name];
    this.onAsked(name);
  }
  /** As `ChangePasscodeModal.tsx`. */
  private leaveChoice(isOpen: boolean) {
    const { choices } = this;
    if (!choices.length || (choices.some(({ force }) => force) && !isOpen)) return;
    this.choices = [];
    choices.forEach(({ cancel }) => cancel());
  }

  /** As `OnboardingView.tsx`: leads to the operator's server, again and again. */
  private welcome(silent = false) {
    const { life } = this;
    void sleep(silent ? AGAIN_AFTER : 20).then(() => {
      if (life !== this.life || !this.isOutside || this.isAtForm) return;
      const { connecting, failure } = this.state.server;
      if (!silent || (failure && !connecting)) this.dispatch(this.app.serverRequest(URLS[0], null, silent));
      this.welcome(true);
    });
  }
}
