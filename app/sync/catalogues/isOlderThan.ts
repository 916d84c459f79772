import { compareServerVersion, methods } from '@/lib/serverVersion';

import type { ServerContext } from '../context';

/** A server whose version is not known yet passes for a recent one. */
export const isOlderThan = ({ client }: ServerContext, version: string) =>
  compareServerVersion(client.environment.version(), version, methods.lowerThan);
