import i18n, { speaksChinese } from '@/i18n';
import type { TextKey } from '@/i18n/tables/chinese';
import { Failure, isFailure } from '@/platform/failure';
import { isBusy, isRefusalId, Refusal, refusalId, withoutId } from '@/platform/refusal';

import { isCancelled } from './cancelled';

const TOO_MANY = 'error-too-many-requests';
/** What a server, or what stands before it, means by a mere status. */
const BY_STATUS: Record<number, string> = { 413: 'error-file-too-large', 429: TOO_MANY };

/** What is known here by another name. */
const SAME: Record<string, TextKey> = {
  // That one names the limit of a single screen.
  'error-file-too-large': 'File_too_large',
  'error-message-not-found': 'Message_gone',
  'error-room-closed': 'Conversation_gone',
  'error-user-last-owner': 'error-you-are-last-owner',
  'error-unauthorized': 'error-not-authorized',
};

/** What a text only quotes, such as a room's name, doesn't count. */
const isChinese = (text: string) => /\p{Script=Han}/u.test(text.replace(/'[^']*'|"[^"]*"/g, ''));

function translate(id: string, details: unknown): string {
  const values = Object(details) as Record<string, unknown>;
  if (id === TOO_MANY && !values.seconds) return i18n.t('Too_many_requests');
  // Servers name the action for developers, if at all.
  if (id === 'error-action-not-allowed') return i18n.t('error-not-allowed');
  return i18n.t(SAME[id] ?? id, { ...values, defaultValue: '' }).trim();
}

/** Why a server refused something: in its own words where the user can read them, else by our text for its error id. */
export function refusalReason(refusal: Refusal): string | undefined {
  const words = refusal.words && withoutId(refusal.words);
  if (words && isChinese(words) && speaksChinese()) return words;
  const isBare = !words || isRefusalId(words) || /^\w+$/.test(words);
  const named = refusalId(refusal) ?? (isBare ? words : undefined);
  const id = BY_STATUS[refusal.kind] ?? named?.replace(/^(?!error-)/, 'error-');
  const text = id && translate(id, refusal.told.details);
  // What went wrong inside the server is for its developers.
  if (text || isBare || refusal.kind >= 500) return text || undefined;
  // Better a reason in a foreign language than none.
  return words;
}

function refusalText(refusal: Refusal): string | undefined {
  const reason = refusalReason(refusal);
  // What a proxy answers while the server is away is no fault of what the user does.
  if (!reason && isBusy(refusal.kind)) return i18n.t('Server_busy');
  return reason && speaksChinese() && !isChinese(reason) ? i18n.t('Refused_because', { reason }) : reason;
}

/** The operator's requests fail with words for the user; what a system throws is English and for developers. */
function ownText({ message }: Error): string | undefined {
  const [text = ''] = message.split(/https?:\/\//);
  return isChinese(text) ? text : undefined;
}

function findText(error: unknown): string | undefined {
  if (error instanceof Failure) return i18n.t(error.textKey);
  if (error instanceof Refusal) return refusalText(error);
  return error instanceof Error ? ownText(error) : undefined;
}

/** An error of any kind in the user's words; nothing for what the user called off. */
export const errorText = (error: unknown): string | undefined =>
  isCancelled(error) ? undefined : (findText(error) ?? i18n.t('Action_not_done'));

/** A caller's own words for something that was not done, unless nobody knows whether it was. */
export const undoneText = (error: unknown, words: string): string =>
  isFailure(error, 'Answer_missing') ? i18n.t('Answer_missing') : words;
