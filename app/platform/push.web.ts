import { playsAlong } from './playsAlong';
import type { Push } from './push.types';

/** No server pushes to a page. The local chat server plays opened notifications on this channel. */
const CHANNEL = 'push';

export const push: Push = {
  async start(onOpened) {
    if (playsAlong()) new BroadcastChannel(CHANNEL).onmessage = ({ data }) => onOpened(data);
    return undefined;
  },

  requestToken: async () => undefined,
  onToken() {},
  stop: async () => {},
  resetBadge() {},
};
