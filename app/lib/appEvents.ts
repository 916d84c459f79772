import mitt from 'mitt';

/** A server refused a call until the user gives a second factor; exactly one of the two answers it. */
export type TwoFactorRequest = {
  /** "totp", "email", "password", or whatever else the server named. */
  method?: string;
  /** The previous answer was wrong. */
  invalid: boolean;
  submit(code: string): void;
  cancel(): void;
};

/** App-wide events by name, each with one payload. Later features add theirs here. */
export type AppEvents = {
  Toast: { message: string };
  KEY_COMMAND: { event: unknown };
  TWO_FACTOR: TwoFactorRequest;
  /** The session stands: what waited for it may go on. */
  connected: void;
  /** Fills the new-server screen, where it is open, and connects. */
  NewServer: { server: string };
};

export const AppEventEmitter = mitt<AppEvents>();
