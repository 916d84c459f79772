import type { Block } from './parse';

const PICTURE = String.raw`\p{Extended_Pictographic}(?:\ufe0f|\p{Emoji_Modifier})?`;
const EMOJI = new RegExp(
  String.raw`\p{Regional_Indicator}{2}|[\d#*]\ufe0f?\u20e3|${PICTURE}(?:\u200d${PICTURE})*[\u{e0020}-\u{e007f}]*`,
  'gu',
);

/** Whether a message is nothing but so few emojis that they show large. */
export function isFewEmojis(blocks: Block[], most = 3): boolean {
  const [paragraph, ...others] = blocks;
  if (paragraph?.type !== 'paragraph' || others.length > 0) return false;
  let count = 0;
  for (const run of paragraph.content) {
    if (run.type === 'emoji') count += 1;
    else if (run.type !== 'text' || run.text.length > 100 || run.text.replace(EMOJI, '').trim()) return false;
    else count += run.text.match(EMOJI)?.length ?? 0;
    if (count > most) return false;
  }
  return count > 0;
}
