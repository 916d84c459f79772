import { id, list, record } from '@/lib/shapes';
import { Refusal } from '@/platform/refusal';
import type { Inquiry, TransferData } from '@/store/types';
import type { Transport } from '../types';
import {
  checked,
  readCustomFields,
  readDepartment,
  readDepartments,
  readInquiries,
  readTags,
  readVisitor,
} from './shapes';
import type { CustomField, Department, Page, Success, Visitor } from './types';

/** Available or not, turned round. */
export const changeLivechatStatus = (transport: Transport) =>
  transport.methodCallWrapper<unknown>('livechat:changeLivechatStatus');

/** What waits for an agent. */
export const getInquiriesQueued = (transport: Transport) =>
  transport
    .get<Success & { inquiries: Inquiry[] }>('livechat/inquiries.queued')
    .then(checked({ inquiries: readInquiries }));

export const takeInquiry = (transport: Transport, inquiryId: string) =>
  transport.methodCallWrapper<unknown>('livechat:takeInquiry', inquiryId);

export const getVisitorInfo = (transport: Transport, visitorId: string) =>
  transport
    .get<Success & { visitor: Visitor }>('livechat/visitors.info', { visitorId })
    .then(checked({ visitor: readVisitor }));

export const closeLivechat = (transport: Transport, rid: string, comment: string) =>
  transport.methodCallWrapper<unknown>('livechat:closeRoom', rid, comment, { clientAction: true });

type VisitorChange = {
  _id: string;
  name?: string;
  email?: string;
  phone?: string;
  livechatData: Record<string, string>;
};
type ConversationChange = {
  _id: string;
  topic?: string;
  tags: string[];
  livechatData: Record<string, string>;
};

/** Servers may answer a refusal as the method's result. */
export const editLivechat = async (
  transport: Transport,
  visitor: VisitorChange,
  room: ConversationChange,
) => {
  const result = await transport.methodCallWrapper<{ error?: unknown } | boolean | null>(
    'livechat:saveInfo',
    visitor,
    room,
  );
  if (Object(result).error) throw new Refusal(result);
};

export const returnLivechat = (transport: Transport, rid: string) =>
  transport.methodCallWrapper<unknown>('livechat:returnAsInquiry', rid);

/** Whether an agent took the conversation. */
export const forwardLivechat = async (transport: Transport, transferData: TransferData): Promise<boolean> =>
  (await transport.methodCallWrapper<unknown>('livechat:transfer', transferData)) === true;

type VisitedPage = {
  _id?: string;
  ts?: string;
  navigation: { page: { title: string; location: { href: string } } };
};

export const getPagesLivechat = (transport: Transport, rid: string, offset: number) =>
  transport.get<Page & { pages: VisitedPage[] }>(
    `livechat/visitors.pagesVisited/${encodeURIComponent(rid)}`,
    { count: 50, offset },
  );

export const getDepartmentInfo = (transport: Transport, departmentId: string) =>
  transport
    .get<Success & { department: Department }>(`livechat/department/${encodeURIComponent(departmentId)}`, {
      includeAgents: false,
    })
    .then(checked({ department: readDepartment }));

export const getDepartments = (transport: Transport) =>
  transport
    .get<Success & { departments: Department[] }>('livechat/department')
    .then(checked({ departments: readDepartments }));

export const getRoutingConfig = (transport: Transport) =>
  transport.methodCallWrapper<{ showQueue?: boolean; returnQueue?: boolean }>('livechat:getRoutingConfig');

export const getTagsList = async (transport: Transport) =>
  readTags(await transport.methodCallWrapper<unknown>('livechat:getTagsList')) ?? [];

export const getAgentDepartments = (transport: Transport, userId: string, limit?: number) =>
  transport
    .get<Success & { departments: { departmentId: string }[] }>(
      `livechat/agents/${encodeURIComponent(userId)}/departments`,
      { enabledDepartmentsOnly: true },
      limit,
    )
    .then(
      checked({
        departments: list(record<{ departmentId: string }>({ departmentId: id }, ['departmentId'])),
      }),
    );

export const getCustomFields = (transport: Transport) =>
  transport
    .get<Success & { customFields: CustomField[] }>('livechat/custom-fields')
    .then(checked({ customFields: readCustomFields }));
