import { date, field } from '@nozbe/watermelondb/decorators';

import type { MessageStatus } from '@/lib/messageStatus';

import { OfflineRecord } from '../OfflineRecord';
import { json, moment } from './fields';
import {
  readAttachments,
  readPeople,
  readPerson,
  readPreviews,
  readReactions,
  readRooms,
  readTexts,
  readTranslations,
} from './shapes';
import type { Attachment, LinkPreview, PersonRef, Reaction, Translation } from './types';

/** As many messages of one millisecond can be told apart. */
const PLACES = 1024;

/** What a message holds wherever it is stored. Its id is the message's. */
export abstract class StoredMessage extends OfflineRecord {
  @field('msg') msg!: string | null;
  /** Its kind: none where somebody wrote it; a notice, an encrypted message or a place to load more has one. */
  @field('t') t!: string | null;
  @moment('ts') ts!: Date;
  @json('u', readPerson) u?: PersonRef;
  @field('groupable') groupable!: boolean | null;
  @field('avatar') avatar!: string | null;
  @field('emoji') emoji!: string | null;
  @json('attachments', readAttachments) attachments?: Attachment[];
  @json('urls', readPreviews) urls?: LinkPreview[];
  /** What an app put in place of a text. */
  @json('blocks') blocks?: unknown[];
  /** When it was written or last changed here, by the device's clock. */
  @date('_updated_at') _updatedAt!: Date;
  @field('status') status!: MessageStatus | null;
  @field('pinned') pinned!: boolean | null;
  @field('starred') starred!: boolean | null;
  @json('edited_by', readPerson) editedBy?: PersonRef;
  @json('reactions', readReactions) reactions?: Reaction[];
  @field('role') role!: string | null;
  /** Of the discussion that it began: the room, how many messages it has, and the time of the last. */
  @field('drid') drid!: string | null;
  @field('dcount') dcount!: number | null;
  @date('dlm') dlm!: Date | null;
  /** Of the thread that hangs on it: how many replies there are, and the time of the last. */
  @field('tcount') tcount!: number | null;
  @date('tlm') tlm!: Date | null;
  /** Ids of the users who follow that thread. */
  @json('replies', readTexts) replies?: string[];
  @json('mentions', readPeople) mentions?: PersonRef[];
  @json('channels', readRooms) channels?: { _id: string; name: string }[];
  /** False once all others have read it, or where the server doesn't say. */
  @field('unread') unread!: boolean | null;
  @field('auto_translate') autoTranslate!: boolean | null;
  @json('translations', readTranslations) translations?: Translation[];
  /** Whether an encrypted text is still cipher, see `E2E_STATUS`. */
  @field('e2e') e2e!: string | null;

  protected isContent(column: string) {
    return column !== '_updated_at';
  }

  /** Among those that were sent in the same millisecond. */
  get placeInMoment(): number {
    return Math.round((Number(this._getRaw('ts')) - this.ts.getTime()) * PLACES);
  }

  takePlaceInMoment(place: number) {
    this._setRaw('ts', this.ts.getTime() + place / PLACES);
  }
}
