import { handedOutType } from '../../app/platform/harmlessType';

/** A whole HTTP answer, for handlers that need more than a JSON record. */
export class Reply {
  constructor(
    readonly status: number,
    readonly headers: Record<string, string>,
    readonly body: string | Buffer,
  ) {}
}

export function json(status: number, body: unknown): Reply {
  return new Reply(status, { 'Content-Type': 'application/json; charset=utf-8' }, JSON.stringify(body));
}

/** For what users uploaded. Opened by its address it runs nothing, and reaches nothing of an app that shares the origin. */
export const uploadHeaders = (type: string): Record<string, string> => ({
  'Content-Type': handedOutType(type),
  'Content-Security-Policy': 'sandbox',
});
