import { WEB_BASE_DOMAIN } from '@/platform/buildSettings';
import { fetchPrivately, inTime } from '../rest';
import type { Transport } from '../types';
import { hasMemberServices } from './membership';

type Answer<Data> = { code?: unknown; data?: Data | null } | null;

/** Answers nothing for what the service refuses. */
async function askMemberService<Data = object>(
  transport: Transport,
  path: string,
  body?: FormData,
): Promise<Partial<Data> | undefined> {
  const { token } = transport.environment.user();
  if (!hasMemberServices(transport) || !token) return undefined;
  const answer = await inTime<Answer<Data>>(async (signal) => {
    const reply = await fetchPrivately(`${WEB_BASE_DOMAIN}app_v1/member/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { token, timestamp: String(Date.now()) },
      body,
      signal,
    });
    return reply.json();
  });
  return answer?.code === 200 ? (answer.data ?? {}) : undefined;
}

function expectAnswer<Data>(data: Data | undefined): Data {
  if (!data) throw new Error('Refused by the member service');
  return data;
}

const count = (value: unknown) => Number(value) || 0;

/** Id of the person who invited the user. */
export async function getInviterId(transport: Transport) {
  const data = await askMemberService<{ parentUser: { uid?: string } | null }>(transport, 'my_parent');
  return data?.parentUser?.uid;
}

/** Answers whether the service took the code. */
export async function bindInviter(transport: Transport, inviteCode: string) {
  const form = new FormData();
  form.append('invite', inviteCode);
  return (await askMemberService(transport, 'bind_parent', form)) !== undefined;
}

/** How many people the user has invited, and how many came by their invitations in turn. */
export async function getTeamCounts(transport: Transport) {
  const data = await askMemberService<{ direct_count: number; team_count: number }>(transport, 'team');
  const { direct_count, team_count } = expectAnswer(data);
  return { directCount: count(direct_count), teamCount: count(team_count) };
}

/** Ids of the people on a page, which counts from 1. */
export async function getTeamMemberIds(transport: Transport, page: number) {
  const data = await askMemberService<{ list: { uid?: string }[] }>(transport, `team_list?page=${page}`);
  const { list } = expectAnswer(data);
  return Array.isArray(list) ? list.flatMap((member) => member?.uid || []) : [];
}

/** What the user invites others with: a code, a link and a picture of its QR code. */
export async function getInvitation(transport: Transport) {
  const data = await askMemberService<{ image: string; invite: string; url: string }>(
    transport,
    'share_info',
  );
  const { image = '', invite = '', url = '' } = expectAnswer(data);
  return { image, invite: String(invite), url };
}
