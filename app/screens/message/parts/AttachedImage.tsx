import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';

import type { Attachment } from '@/database';
import { useColors } from '@/theme';

import { Markdown } from '../markdown/Markdown';
import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { pictureSource } from './pictureSource';

const WIDEST = 240;
const LOWEST = 80;
const HIGHEST = 320;

/** Known before the picture is loaded, so that the messages around it keep their places. */
function findSize({ width, height }: Attachment['image_dimensions'] = {}): { width: number; height: number } {
  if (!width || !height) return { width: WIDEST, height: WIDEST };
  const scale = Math.min(1, WIDEST / width, HIGHEST / height);
  return { width: Math.max(LOWEST, width * scale), height: Math.max(LOWEST, height * scale) };
}

type Props = { attachment: Attachment; showAttachment?: (attachment: Attachment) => void };

export function AttachedImage({ attachment, showAttachment }: Props) {
  const { codeBackground } = useColors();
  const context = useMessageContext();
  const { image_url, image_dimensions, title, description } = attachment;
  return (
    <>
      <MessagePartTouchable
        onPress={showAttachment && (() => showAttachment(attachment))}
        accessibilityRole="image"
        accessibilityLabel={title}
        testID="message-image"
      >
        <Image
          source={pictureSource(String(image_url), context)}
          contentFit="cover"
          draggable={false}
          style={[styles.image, findSize(image_dimensions), { backgroundColor: codeBackground }]}
        />
      </MessagePartTouchable>
      <Markdown msg={description} style={styles.description} />
    </>
  );
}

const styles = StyleSheet.create({
  image: { maxWidth: '100%', borderRadius: 6 },
  description: { fontSize: 12, lineHeight: 18 },
});
