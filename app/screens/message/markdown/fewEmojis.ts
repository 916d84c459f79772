/*
 * Tells whether a message is a single paragraph of one to three emojis, whether typed as
 * characters or by name.
 */
import { EMOJI } from '../emoji/pattern';
import type { Block } from './parse';

const EVERY_EMOJI = new RegExp(EMOJI, 'gu');

/** Whether a message is nothing but so few emojis that they show large. */
export function isFewEmojis(blocks: Block[], most = 3): boolean {
  const [paragraph, ...others] = blocks;
  if (paragraph?.type !== 'paragraph' || others.length > 0) return false;
  let count = 0;
  for (const run of paragraph.content) {
    // ":smile:" is a run of its own, but "😀" stands in a text run, which must be blank without its
    // emojis.
    if (run.type === 'emoji') count += 1;
    else if (run.type !== 'text' || run.text.length > 100 || run.text.replace(EVERY_EMOJI, '').trim())
      return false;
    else count += run.text.match(EVERY_EMOJI)?.length ?? 0;
    if (count > most) return false;
  }
  return count > 0;
}
