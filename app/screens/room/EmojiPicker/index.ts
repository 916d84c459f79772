export { EmojiGlyph } from './EmojiGlyph';
export { EmojiPicker, type OnEmojiSelected } from './EmojiPicker';
export { type EmojiChoice, loadFrequentEmojis } from './frequentEmojis';
