import i18n, { speaksChinese } from '@/i18n';
import { Failure } from '@/platform/failure';

import { isCancelled } from './cancelled';

type Fields = Record<string, unknown>;

const TOO_MANY = 'error-too-many-requests';

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

const isErrorId = (value: unknown): value is string => isText(value) && value.startsWith('error-');

/** What a text only quotes, such as a room's name, doesn't count. */
const isChinese = (text: string) => /\p{Script=Han}/u.test(text.replace(/'[^']*'|"[^"]*"/g, ''));

/** Some servers repeat the id in brackets at the end of their words. */
const ID_AT_END = /\s*\[([\w-]+)\]$/;
/** Some refusals are nothing but an id, often without its beginning. */
const BARE_ID = /^[a-z]+(-[a-z]+)+$/;

function translate(id: string, details: unknown): string {
  const values = isRecord(details) ? details : {};
  if (id === TOO_MANY && !values.seconds) return i18n.t('Too_many_requests');
  return i18n.t(id, { ...values, defaultValue: '' }).trim();
}

/** A server's record of what went wrong: its words where the user can read them, else our text for its error id. */
function replyText({ error, errorType, details, msg, reason, message }: Fields, status?: unknown) {
  const told = [msg, reason, message, error].find(isText);
  const words = told?.replace(ID_AT_END, '');
  if (words && isChinese(words) && speaksChinese()) return words;
  const isBare = words !== undefined && BARE_ID.test(words);
  const ids = [errorType, error, told?.match(ID_AT_END)?.[1], status === 429 && TOO_MANY];
  const id = ids.find(isErrorId) ?? (isBare && `error-${words}`);
  return (id && translate(id, details)) || (isBare ? undefined : words);
}

/** The operator's requests fail with words for the user; what a system throws is English and for developers. */
function ownText({ message }: Error): string | undefined {
  const [text = ''] = message.split(/https?:\/\//);
  return isChinese(text) ? text : undefined;
}

function findText(error: unknown): string | undefined {
  if (error instanceof Failure) return i18n.t(error.textKey);
  if (!isRecord(error)) return undefined;
  if ('data' in error) return replyText(isRecord(error.data) ? error.data : {}, error.status);
  return error instanceof Error && !('error' in error) ? ownText(error) : replyText(error);
}

/** An error of any kind in the user's words; nothing for what the user called off. */
export const errorText = (error: unknown): string | undefined =>
  isCancelled(error) ? undefined : (findText(error) ?? i18n.t('Action_not_done'));
