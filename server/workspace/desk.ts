import type { Room, Status, User } from './types';

/** Somebody who writes from the company's web site, without an account. */
export interface Visitor {
  _id: string;
  username: string;
  name: string;
  status: Status;
  visitorEmails: { address: string }[];
  phone: { phoneNumber: string }[];
  /** Hours from UTC. */
  utc: number;
  ip: string;
  userAgent: string;
  livechatData: Record<string, string>;
  /** What the visitor says next, each time an agent has written. */
  answers: string[];
}

/** A conversation on its way to an agent. */
export interface Inquiry {
  _id: string;
  rid: string;
  t: 'l';
  name: string;
  ts: Date;
  /** "ready" on arrival, "queued" while it waits, "taken" for good. */
  status: 'ready' | 'queued' | 'taken';
  department?: string;
  v: Room['v'];
}

export interface Department {
  _id: string;
  name: string;
  enabled: boolean;
  /** Ids of the users who answer for it. */
  agents: string[];
}

/** A tag without departments belongs to all of them. */
interface Tag {
  _id: string;
  name: string;
  departments: string[];
}

interface CustomField {
  _id: string;
  scope: 'visitor' | 'room';
  visibility: 'visible' | 'hidden';
}

interface VisitedPage {
  _id: string;
  ts: Date;
  navigation: { page: { title: string; location: { href: string } } };
}

/** The service desk: who waits, who answers for what, and what is kept of visitors. */
export class Desk {
  readonly visitors = new Map<string, Visitor>();
  /** By the conversation's room. */
  readonly inquiries = new Map<string, Inquiry>();
  readonly departments = new Map<string, Department>();
  readonly tags: Tag[] = [];
  readonly customFields: CustomField[] = [];
  /** By the conversation's room, the newest first. */
  readonly pages = new Map<string, VisitedPage[]>();

  departmentsOf({ _id }: User): Department[] {
    return [...this.departments.values()].filter(({ enabled, agents }) => enabled && agents.includes(_id));
  }

  /** Agents of departments see what waits there, all others what belongs to none. */
  queueOf(user: User): Inquiry[] {
    const own = this.departmentsOf(user).map(({ _id }) => _id);
    return [...this.inquiries.values()].filter(
      ({ status, department }) =>
        status === 'queued' && (department ? own.includes(department) : own.length === 0),
    );
  }
}

/** Takes visitors' conversations now. */
export const isOnDuty = ({ roles, statusLivechat }: User) =>
  roles.includes('livechat-agent') && statusLivechat === 'available';
