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

/** The named operations of one server. */
export function bindOperations(transport: Transport) {
  return Object.fromEntries(
    Object.entries(catalogue as unknown as Record<string, Operation>).map(([name, operation]) => [
      name,
      (...args: unknown[]) => operation(transport, ...args),
    ]),
  ) as Operations;
}
