import { field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { json } from './fields';
import type { PersonRef, Visitor } from './types';

export const TABLE_NAME = 'rooms';

/** What is known of a room before the user's subscription to it has arrived, or after it has gone. */
export class RoomRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @json('custom_fields') customFields?: Record<string, unknown>;
  @field('broadcast') broadcast!: boolean;
  @field('encrypted') encrypted!: boolean;
  @field('ro') ro!: boolean;
  @json('v') v?: Visitor;
  @field('department_id') departmentId!: string | null;
  @json('served_by') servedBy?: PersonRef;
  @json('livechat_data') livechatData?: Record<string, unknown>;
  @json('tags') tags?: string[];
  @field('e2e_key_id') e2eKeyId!: string | null;
  /** The copy of the key that the user had as a member. */
  @field('former_e2e_key') formerE2EKey!: string | null;
  /** What the user had written and not sent. Null where the row isn't there for that. */
  @field('draft_message') draftMessage!: string | null;
  @field('avatar_etag') avatarETag!: string | null;
}
