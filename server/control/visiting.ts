import type { Services } from '../domains/services';
import { beginConversation, endConversation } from '../live/conversations';
import { post } from '../live/posting';
import { randomId } from '../workspace/ids';
import type { Workspace } from '../workspace/workspace';

export interface Visit {
  /** Of a conversation that the visitor goes on with. */
  rid?: string;
  name: string;
  text: string;
  /** Name of the department that is asked. */
  department?: string;
  /** Ends the conversation. */
  leaves?: boolean;
}

/** Writes to the service desk as somebody on the company's web site does. */
export function visit(
  services: Services,
  workspace: Workspace,
  { rid, name, text, department, leaves }: Visit,
) {
  const { desk, rooms } = workspace;
  if (rid) {
    const room = rooms.get(rid);
    const visitor = desk.visitors.get(room?.v?._id ?? '');
    if (!room?.open || !visitor) throw new Error('The conversation is over');
    if (leaves) return endConversation(services, workspace, room);
    return { _id: post(services, workspace, room, visitor, { msg: text })._id };
  }
  const asked = [...desk.departments.values()].find((each) => each.name === department);
  const id = randomId();
  const visitor = {
    _id: id,
    username: `guest-${id.slice(0, 4).toLowerCase()}`,
    name,
    status: 'online' as const,
    visitorEmails: [],
    phone: [],
    utc: 8,
    ip: '203.0.113.9',
    userAgent: '',
    livechatData: {},
    answers: [],
  };
  return { rid: beginConversation(services, workspace, visitor, text, asked?._id)._id };
}
