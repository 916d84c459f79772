import { list, record, text } from '@/lib/shapes';
import type { Transport } from '../types';
import type { Author } from './types';

type AutoTranslateChange = {
  rid: string;
  field: 'autoTranslate' | 'autoTranslateLanguage';
  value: string;
  options?: { defaultLanguage: string };
};

export const saveAutoTranslate = (
  transport: Transport,
  { rid, field, value, options }: AutoTranslateChange,
) =>
  transport.methodCallWrapper<unknown>(
    'autoTranslate.saveSettings',
    rid,
    field,
    value,
    // An absent last parameter would travel as null.
    ...(options ? [options] : []),
  );

const readLanguages = list(
  record<{ language: string; name?: string }>({ language: text, name: text }, ['language']),
);

/** The languages' names come in English. */
export const getSupportedLanguagesAutoTranslate = async (transport: Transport) => {
  const method = 'autoTranslate.getSupportedLanguages';
  const languages = readLanguages(await transport.methodCallWrapper<unknown>(method, 'en'));
  if (!languages) throw new Error('The server did not answer with a list of languages');
  return languages;
};

export const translateMessage = (
  transport: Transport,
  message: { _id: string; rid: string; u: Author; msg: string },
  language: string,
) => transport.methodCallWrapper<unknown>('autoTranslate.translateMessage', message, language);
