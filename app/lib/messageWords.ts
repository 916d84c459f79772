import i18n from '@/i18n';

import { isRecord, text } from './shapes';

type Worded = { t?: unknown; msg?: string | null; blocks?: unknown };

/** The first words that an app put into a message in place of a text. */
function firstWords(blocks: unknown): string {
  const records = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);
  const texts = records(blocks).flatMap(({ text, fields, elements }) => [
    text,
    ...records(fields),
    ...records(elements).flatMap((element) => [element, element.text]),
  ]);
  return texts.map((each) => (isRecord(each) && text(each.text)) || '').find(Boolean) ?? '';
}

/** What a message says where it isn't drawn itself. Of a call the server tells no words. */
export const messageWords = ({ t, msg, blocks }: Worded): string =>
  msg || (t === 'jitsi_call_started' ? i18n.t('Video_call') : firstWords(blocks));
