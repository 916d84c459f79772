/** The user called the work off: neither a success nor an error to talk about. */
export class Cancelled extends Error {
  readonly wasCalledOff = true;

  constructor() {
    super('Cancelled');
    this.name = 'Cancelled';
  }
}

export const isCancelled = (error: unknown): error is Cancelled => error instanceof Cancelled;
