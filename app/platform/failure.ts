import type { TextKey } from '@/i18n/tables/chinese';

/** An error of the app's own: it names the text that tells the user. The message is for developers. */
export class Failure extends Error {
  constructor(
    readonly textKey: TextKey,
    message: string = textKey,
  ) {
    super(message);
    this.name = 'Failure';
  }
}

/** Whether this text tells of the error. */
export const isFailure = (error: unknown, textKey: TextKey): boolean =>
  error instanceof Failure && error.textKey === textKey;

/** Nobody answered. It may be asked for again where doing it twice does no harm. */
export const isUnanswered = (error: unknown): boolean =>
  isFailure(error, 'Network_failed') || isFailure(error, 'Answer_missing');

/** What the system throws when an address can't be reached is told in its own words, and looks like any bug. */
export const networkFailure = (cause: unknown) => new Failure('Network_failed', String(cause));

/** Nobody answered. What was asked for may have been done all the same. */
export class Unanswered extends Failure {
  constructor(message: string) {
    super('Network_failed', message);
  }
}
