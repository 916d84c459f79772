import type { GroupSendRoom } from '@/sync/groupSend/groupSend';

/** Further names would push what is sent off the screen. */
const MOST_NAMES = 200;

const KINDS: Record<GroupSendRoom['t'], string> = { d: '人', teams: '群', channels: '项目组' };

export function describeRecipients(rooms: GroupSendRoom[]): string {
  const names = rooms.slice(0, MOST_NAMES).map(({ name }) => name);
  return `正在向：${names.join(',')}  等${rooms.length}个${KINDS[rooms[0]?.t ?? 'd']}群发消息`;
}
