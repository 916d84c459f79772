/*
 * Answers agents' questions about departments, tags, custom fields and visitors, and saves what
 * they enter about a visitor. The reading REST calls are registered through `forAgents`, which
 * checks the role before it answers. Saving changes the visitor's record in place and then passes
 * the room's share to changeRoom.
 */
import { notFound } from '../calls/errors';
import { asRecord } from '../calls/params';
import type { RestCall } from '../calls/registry';
import { changeRoom } from '../live/room-changes';
import type { Department } from '../workspace/desk';
import type { Workspace } from '../workspace/workspace';
import { conversation, requireAgent } from './desk-queue';
import { page } from './paging';
import type { Services } from './services';

/**
 * Leaves out the user, as the role is checked before an answer is put together.
 */
type DeskCall = Pick<Workspace, 'desk' | 'users'> & Pick<RestCall, 'path' | 'query'>;

/** What the service desk knows of its visitors, and how it sorts their conversations. */
export function addDeskRecords(services: Services) {
  const { calls } = services;
  const forAgents = (name: string, answer: (call: DeskCall) => object) =>
    calls.rest(name, ({ workspace, user, path, query }) => {
      requireAgent(user);
      return answer({ desk: workspace.desk, users: workspace.users, path, query });
    });

  forAgents('GET livechat/department', ({ desk, query }) => {
    const { part, ...numbers } = page([...desk.departments.values()].map(describe), query);
    return { departments: part, ...numbers };
  });
  forAgents('GET livechat/department/:id', ({ desk, path }) => {
    const department = desk.departments.get(path.id ?? '');
    if (!department) throw notFound();
    return { department: describe(department) };
  });
  // An unknown agent gets an empty list, whereas an unknown department is refused as not found.
  forAgents('GET livechat/agents/:id/departments', ({ desk, users, path }) => {
    const agent = users.get(path.id ?? '');
    const departments = agent ? desk.departmentsOf(agent) : [];
    return {
      departments: departments.map(({ _id, name }) => ({ departmentId: _id, departmentName: name })),
    };
  });

  // A method rather than a REST call, so it cannot use `forAgents` and checks the role itself.
  calls.method('livechat:getTagsList', ({ workspace, user }) => {
    requireAgent(user);
    return workspace.desk.tags;
  });
  forAgents('GET livechat/custom-fields', ({ desk, query }) => {
    const { part, ...numbers } = page(desk.customFields, query);
    return { customFields: part, ...numbers };
  });

  forAgents('GET livechat/visitors.info', ({ desk, query }) => {
    const visitor = desk.visitors.get(query.get('visitorId') ?? '');
    if (!visitor) throw notFound('Visitor not found');
    // Takes `answers` out of the record, so they are not sent along.
    const { answers, ...known } = visitor;
    return { visitor: known };
  });
  forAgents('GET livechat/visitors.pagesVisited/:rid', ({ desk, path, query }) => {
    const { part, ...numbers } = page(desk.pages.get(path.rid ?? '') ?? [], query);
    return { pages: part, ...numbers };
  });

  calls.method('livechat:saveInfo', ({ workspace, user }, visitorData, roomData) => {
    const { _id, topic, tags, livechatData } = asRecord(roomData);
    // Being an agent is not enough here: the caller must have joined the conversation.
    const room = conversation(workspace, user, _id);
    const { name, email, phone, livechatData: own } = asRecord(visitorData);
    const visitor = workspace.desk.visitors.get(room.v?._id ?? '');
    // Checked before the first assignment, so a refusal changes nothing.
    if (!visitor) throw notFound('Visitor not found');
    // A field left out keeps its value, while an empty one clears it: email "" leaves an empty
    // list. The phone follows the same rule.
    if (email !== undefined) visitor.visitorEmails = email ? [{ address: String(email) }] : [];
    if (phone !== undefined) visitor.phone = phone ? [{ phoneNumber: String(phone) }] : [];
    Object.assign(visitor.livechatData, own);
    // An empty name is ignored, unlike an empty email or phone, so a visitor always keeps the old
    // one.
    if (name) visitor.name = String(name);
    // The room bears the visitor's name, so a new name goes to both. Tags are replaced as a whole,
    // or kept if no list came, while `livechatData` is merged key by key.
    changeRoom(services, workspace, room, {
      ...(name ? { name: visitor.name, fname: visitor.name } : {}),
      ...(topic !== undefined ? { topic: String(topic) } : {}),
      tags: Array.isArray(tags) ? tags.map(String) : room.tags,
      livechatData: { ...room.livechatData, ...(asRecord(livechatData) as Record<string, string>) },
    });
    return true;
  });
}

const describe = ({ _id, name, enabled, agents }: Department) => ({
  _id,
  name,
  enabled,
  numAgents: agents.length,
});
