import { Refusal } from '@/platform/refusal';
import type { Transport } from '../types';
import * as catalogue from './catalogue';

type Catalogue = typeof catalogue;

export type Operations = {
  [Name in keyof Catalogue]: Catalogue[Name] extends (
    transport: Transport,
    ...args: infer Args
  ) => infer Answer
    ? (...args: Args) => Answer
    : never;
};

type Operation = (transport: Transport, ...args: unknown[]) => unknown;

/** Servers refuse some calls with a status of success. These fail like the others. */
const rejectRefused =
  <Args extends unknown[]>(call: (...args: Args) => Promise<unknown>) =>
  async (...args: Args) => {
    const data = (await call(...args)) as { success?: boolean } | null | undefined;
    if (data?.success === false) throw new Refusal({ status: 200, data });
    return data as never;
  };

/** The named operations of one server. */
export function bindOperations(transport: Transport) {
  const strict: Transport = {
    ...transport,
    get: rejectRefused(transport.get),
    plainPost: rejectRefused(transport.plainPost),
    post: rejectRefused(transport.post),
    del: rejectRefused(transport.del),
  };
  return Object.fromEntries(
    Object.entries(catalogue as unknown as Record<string, Operation>).map(([name, operation]) => [
      name,
      (...args: unknown[]) => operation(strict, ...args),
    ]),
  ) as Operations;
}
