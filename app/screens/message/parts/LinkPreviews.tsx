/*
 * Turns the addresses named in a message into cards with picture, title and description, leaving
 * out those with nothing to show. The list filters and numbers the previews, and each card then
 * takes its own colours, context and picture state from hooks. A press opens the address and a
 * long press copies it.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { LinkPreview } from '@/database';
import { openLink } from '@/navigation/openLink';
import { copyText } from '@/screens/shared/copyText';
import { useColors, useTheme } from '@/theme';
import { Picture } from '@/ui/Picture';
import { sharedStyles } from '@/ui/sharedStyles';

import { useDrawing } from '../frozenPictures';
import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { addressElsewhere, pictureSource } from './pictureSource';

/** Many pages say nothing of themselves: an empty card would only take room. */
export const isTold = ({ title, description, image }: LinkPreview) => Boolean(title || description || image);

/** What stands at the addresses that a message names. */
export const LinkPreviews = memo(function LinkPreviews({ urls }: { urls?: LinkPreview[] | null }) {
  if (!Array.isArray(urls)) return null;
  // Filtering comes before numbering, so isFirst goes to the first card drawn. If the first of
  // three previews is empty, the second one gets index 0 and the top margin.
  return urls
    .filter(isTold)
    .map((preview, index) => <LinkCard key={index} preview={preview} isFirst={index === 0} />);
});

type Props = { preview: LinkPreview; isFirst: boolean };

function LinkCard({ preview: { url, image, title, description }, isFirst }: Props) {
  const { theme } = useTheme();
  const { bubble, borderColor, actionTintColor, bubbleAuxiliary } = useColors();
  const context = useMessageContext();
  // The hook runs even without an image, because hooks can't be conditional; it then gets the
  // empty value instead of an address. Once hasFrozen is set, the picture is dropped while title
  // and description stay.
  const { hasFrozen, onLoadEnd } = useDrawing(image && addressElsewhere(image, context.baseUrl));
  return (
    <MessagePartTouchable
      onPress={() => void openLink(url, theme)}
      onLongPress={() => void copyText(url)}
      accessibilityRole="link"
      style={[styles.card, isFirst && styles.first, { backgroundColor: bubble, borderColor }]}
      testID="message-link-preview"
    >
      {image && !hasFrozen ? (
        <Picture
          source={pictureSource(image, context)}
          onLoadEnd={onLoadEnd}
          contentFit="cover"
          accessibilityLabel=""
          draggable={false}
          style={styles.image}
        />
      ) : null}
      <View style={styles.words}>
        {title ? (
          <Text numberOfLines={2} style={[sharedStyles.textMedium, styles.title, { color: actionTintColor }]}>
            {title}
          </Text>
        ) : null}
        {description ? (
          <Text numberOfLines={2} style={[sharedStyles.textRegular, styles.text, { color: bubbleAuxiliary }]}>
            {description}
          </Text>
        ) : null}
      </View>
    </MessagePartTouchable>
  );
}

/**
 * The image has a fixed height, so the card doesn't jump when the picture arrives. The hidden
 * overflow clips the picture to the card's rounded corners.
 */
const styles = StyleSheet.create({
  card: { width: 320, maxWidth: '100%', borderWidth: 1, borderRadius: 4, overflow: 'hidden' },
  first: { marginTop: 2 },
  image: { width: '100%', height: 150 },
  words: { paddingHorizontal: 12, paddingVertical: 10, gap: 4 },
  title: { fontSize: 16, lineHeight: 22 },
  text: { fontSize: 16, lineHeight: 22 },
});
