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

/** The languages' names come in English. */
export const getSupportedLanguagesAutoTranslate = (transport: Transport) =>
  transport.methodCallWrapper<{ language: string; name: string }[]>(
    'autoTranslate.getSupportedLanguages',
    'en',
  );

export const translateMessage = (
  transport: Transport,
  message: { _id: string; rid: string; u: Author; msg: string },
  language: string,
) => transport.methodCallWrapper<unknown>('autoTranslate.translateMessage', message, language);
