import i18n from '@/i18n';

import { isCancelled } from './cancelled';

type Fields = Record<string, unknown>;

/** What is left to say of a request that failed without words for the user. */
const FAILED_REQUEST = '网络异常';

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

const isErrorId = (value: unknown): value is string => isText(value) && value.startsWith('error-');

const isChinese = (text: string) => /\p{Script=Han}/u.test(text);

/** A server's record of what went wrong: its words where the user can read them, else our text for its error id. */
function replyText({ error, errorType, details, msg, reason, message }: Fields): string | undefined {
  // Some servers repeat the id in brackets at the end.
  const words = [msg, reason, message, error].find(isText)?.replace(/\s*\[[\w-]+\]$/, '');
  if (words && isChinese(words)) return words;
  const id = [errorType, error].find(isErrorId);
  const translated = id && i18n.t(id, { ...(isRecord(details) ? details : {}), defaultValue: '' }).trim();
  return translated || words;
}

/** The app's own errors speak Chinese to the user; what a system throws is English and for developers. */
function ownText({ message }: Error): string | undefined {
  const [text = ''] = message.split(/https?:\/\//);
  return isChinese(text) ? text : undefined;
}

function findText(error: unknown): string | undefined {
  if (!isRecord(error)) return undefined;
  if ('data' in error) return isRecord(error.data) ? replyText(error.data) : undefined;
  return error instanceof Error && !('error' in error) ? ownText(error) : replyText(error);
}

/** An error of any kind in the user's words; nothing for what the user called off. */
export const errorText = (error: unknown): string | undefined =>
  isCancelled(error) ? undefined : (findText(error) ?? FAILED_REQUEST);
