import type { Message } from './types';

/** What messages can be translated into. */
export const languages = [
  { language: 'zh', name: 'Chinese (Simplified)' },
  { language: 'en', name: 'English' },
  { language: 'ja', name: 'Japanese' },
  { language: 'de', name: 'German' },
  { language: 'yue' },
];

/** This server knows a few sentences by heart, each in all its languages. */
const sentences: Record<string, string>[] = [
  {
    en: 'The new icons look great on my phone. Can we ship them this Thursday?',
    zh: '新图标在我手机上很好看。这周四能发布吗？',
    ja: '新しいアイコン、スマホでとてもきれいです。今週の木曜日に出せますか？',
  },
  { zh: '可以，周四一起发', en: 'Yes, they go out together on Thursday', ja: 'はい、木曜日に一緒に出します' },
  {
    en: 'Perfect. I will send the final files tonight.',
    zh: '太好了。我今晚把最终文件发过来。',
    ja: '完璧です。今夜、最終ファイルを送ります。',
  },
  { en: 'Good morning', zh: '早上好', ja: 'おはようございます' },
];

/** Adds the message's text in these languages, as far as this server can tell it. */
export function addTranslations(message: Message, ...wanted: string[]) {
  const sentence = sentences.find((sentence) => Object.values(sentence).includes(message.msg));
  for (const language of wanted) {
    const text = sentence?.[language];
    if (text && text !== message.msg) message.translations = { ...message.translations, [language]: text };
  }
}
