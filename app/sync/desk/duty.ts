import { isOmnichannelStatusAvailable } from '@/store/selectors';

import type { ServerContext } from '../context';
import { askOwnRecord } from '../session/ownRecord';

/** Asks the server whether the agent takes visitors now: another device may have changed it while nobody told this one. */
export const askDuty = async (context: ServerContext): Promise<boolean> =>
  isOmnichannelStatusAvailable(await askOwnRecord(context));
