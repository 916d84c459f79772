/*
 * Shows a text of a block in one of three ways: markdown in full, with rooms and links that can be
 * pressed; markdown in a context as a single line from `plainPreview`; or plain text just as it
 * was written, markup characters included.
 */
import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { Markdown } from '../markdown/Markdown';
import { useMessageContext } from '../MessageContext';
import { plainPreview } from '../plainPreview';
import type { Place } from './KitContext';
import type { KitText } from './readBlocks';

export function KitTextView({ item: { isMarkdown, text }, place }: { item: KitText; place?: Place }) {
  const { bodyText, bubbleAuxiliary } = useColors();
  const { navToRoomInfo, onLinkPress } = useMessageContext();
  if (isMarkdown && place !== 'context') {
    return <Markdown msg={text} navToRoomInfo={navToRoomInfo} onLinkPress={onLinkPress} />;
  }
  // Markdown comes this far only in a context, where a full rendering could take several lines of
  // a row meant for small elements.
  return isMarkdown ? (
    <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.preview, { color: bubbleAuxiliary }]}>
      {plainPreview(text)}
    </Text>
  ) : (
    <Text style={[sharedStyles.textRegular, styles.text, { color: bodyText }]}>{text}</Text>
  );
}

const styles = StyleSheet.create({
  text: { flexShrink: 1, fontSize: 16, lineHeight: 22 },
  preview: { flexShrink: 1, fontSize: 16, lineHeight: 22 },
});
