import i18n from '@/i18n';
import { askFirst } from '@/lib/alert';
import { showFailure } from '@/lib/showFailure';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';
import { askDuty } from '@/sync/desk/duty';

/** The server only knows how to turn the status round, so twice would be as good as never. */
let change: Promise<boolean> | undefined;

async function turnOn(context: ServerContext) {
  try {
    if (await askDuty(context)) return true;
    await context.client.changeLivechatStatus();
    return await askDuty(context);
  } catch (error) {
    showFailure(error);
    return false;
  }
}

/** Answers whether the agent takes visitors now. Whoever asks meanwhile waits for the same change. */
export async function becomeAvailable(context = getContext()): Promise<boolean> {
  if (!context || !isCurrent(context)) return false;
  change ??= turnOn(context).finally(() => (change = undefined));
  return change;
}

/** Asks an agent who takes no visitors at the moment whether to begin, and answers whether it came to that. */
export const askToBeAvailable = async (context = getContext()) =>
  (await askFirst({
    message: i18n.t('Omnichannel_enable_alert'),
    confirmationText: i18n.t('Yes'),
  })) && becomeAvailable(context);
