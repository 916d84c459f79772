import i18n, { speaksChinese } from '@/i18n';
import { Failure } from '@/platform/failure';
import { isRefusalId, Refusal, refusalId, withoutId } from '@/platform/refusal';

import { isCancelled } from './cancelled';

const TOO_MANY = 'error-too-many-requests';

/** What a text only quotes, such as a room's name, doesn't count. */
const isChinese = (text: string) => /\p{Script=Han}/u.test(text.replace(/'[^']*'|"[^"]*"/g, ''));

function translate(id: string, details: unknown): string {
  const values = Object(details) as Record<string, unknown>;
  if (id === TOO_MANY && !values.seconds) return i18n.t('Too_many_requests');
  return i18n.t(id, { ...values, defaultValue: '' }).trim();
}

/** The server's words where the user can read them, else our text for its error id. */
function refusalText(refusal: Refusal): string | undefined {
  const words = refusal.words && withoutId(refusal.words);
  if (words && isChinese(words) && speaksChinese()) return words;
  const isBare = isRefusalId(words);
  const named = refusalId(refusal);
  const unnamed = refusal.status === 429 ? TOO_MANY : isBare && `error-${words}`;
  const id = named?.startsWith('error-') ? named : unnamed;
  return (id && translate(id, refusal.told.details)) || (!isBare && words) || undefined;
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
