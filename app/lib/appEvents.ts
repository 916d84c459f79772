import mitt from 'mitt';

/** App-wide events by name, each with one payload. Later features add theirs here. */
export type AppEvents = {
  Toast: { message: string };
  KEY_COMMAND: { event: unknown };
};

export const AppEventEmitter = mitt<AppEvents>();
