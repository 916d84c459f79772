import type { Post } from '@/platform/webApp.types';

/** A message of a page, by the request that its `method` names. What else it holds is the page's word. */
type PageMessage = { method: string; [field: string]: unknown };

/** What a screen does for its page. */
export type Answers = Record<string, (message: PageMessage, post: Post) => void>;

export const readText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

/** Whatever the screen offers no answer to is dropped without a word. */
export function answerPage(answers: Answers, text: string, post: Post) {
  let message: PageMessage;
  try {
    message = JSON.parse(text);
  } catch {
    return;
  }
  const method = readText(Object(message).method);
  if (method && Object.hasOwn(answers, method)) answers[method]!(message, post);
}
