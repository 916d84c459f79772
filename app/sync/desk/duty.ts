import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { isOmnichannelStatusAvailable } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';

const getStatus = () => store.getState().login.user.statusLivechat;

/** Asks the server whether the agent takes visitors now: another device may have changed it while nobody told this one. */
export async function askDuty(context: ServerContext): Promise<boolean> {
  const before = getStatus();
  const { user } = await context.client.getUserInfo(store.getState().login.user.id ?? '');
  const { statusLivechat } = user;
  // What was told meanwhile is newer than the answer.
  if (isCurrent(context) && statusLivechat && statusLivechat !== before && getStatus() === before)
    store.dispatch(setUser({ statusLivechat }));
  return isOmnichannelStatusAvailable(user);
}

/** For users who are agents at all. */
export async function catchUpOnDuty(context: ServerContext) {
  if (store.getState().login.user.roles?.includes('livechat-agent')) await askDuty(context);
}
