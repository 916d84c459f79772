import { Failure } from '@/platform/failure';
import { store } from '@/store';
import { getInquiryQueueSelector, isOmnichannelStatusAvailable } from '@/store/selectors';
import { isCurrent, type ServerContext } from '@/sync/context';
import { askDuty } from '@/sync/desk/duty';

import { askToBeAvailable } from './askToBeAvailable';

/** What waits for an agent in this room, as the server has it now. */
export async function findInquiry({ client }: ServerContext, rid: string) {
  const { inquiries } = await client.getInquiriesQueued();
  return inquiries.find((inquiry) => inquiry.rid === rid);
}

/** Takes the visitor who waits in this room. Answers false when the agent would rather not be available. */
export async function takeVisitor(context: ServerContext, rid: string): Promise<boolean> {
  const state = store.getState();
  const isOnDuty = isOmnichannelStatusAvailable(state.login.user) || (await askDuty(context));
  if (!isOnDuty && !(await askToBeAvailable(context))) return false;
  const known = getInquiryQueueSelector(state).find((inquiry) => inquiry.rid === rid);
  const inquiry = known ?? (await findInquiry(context, rid));
  if (!inquiry) throw new Failure('Conversation_gone');
  try {
    await context.client.takeInquiry(inquiry._id);
    return true;
  } catch (error) {
    // Another device may have ended the duty just now.
    if (!isCurrent(context) || (await askDuty(context).catch(() => true))) throw error;
    return takeVisitor(context, rid);
  }
}
