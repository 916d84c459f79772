import { type SagaGenerator, select, take } from 'typed-redux-saga';

import type { RootState } from '@/store/rootReducer';

import { getContext, type ServerContext } from '../context';

/** A login form opens before its server is the current one, which until then is another or none. */
const isEntering = ({ server }: RootState) => server.connecting && !(server.loading && getContext());

export function requireContext(): ServerContext {
  const context = getContext();
  if (!context) throw new Error('No server was entered');
  return context;
}

/** The server that an open login form belongs to, once it takes calls. */
export function* enteredContext(): SagaGenerator<ServerContext> {
  while (yield* select(isEntering)) yield* take('*');
  return requireContext();
}
