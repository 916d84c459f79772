/*
 * Shows the picture of an attachment, with its description as markdown below. The status from
 * useMediaSource chooses between the picture and a box with a retry or an UnshownFile; a picture
 * to be shown is mounted once useTurnToLoad says it is due. All these states share one shape,
 * computed from the dimensions in the attachment. Addresses that have loaded are kept in a set for
 * the whole module, so they outlast the component.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Attachment } from '@/database';
import { useColors } from '@/theme';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Picture } from '@/ui/Picture';
import { TryAgain } from '@/ui/TryAgain';

import { useHasFrozen, useNoteOfDrawing } from '../frozenPictures';
import { Markdown } from '../markdown/Markdown';
import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { addressElsewhere } from './pictureSource';
import { UnshownFile } from './UnshownFile';
import { useMediaSource } from './useMediaSource';
import { useTurnToLoad } from './useTurnToLoad';

const LEAST = { width: 160, height: 240 };
const LONGEST = 320;
const SLOW_AFTER = 500;

/** Known before the picture is loaded, so that the messages around it keep their places. */
function findSize({ width, height }: Attachment['image_dimensions'] = {}): { width: number; height: number } {
  // Missing or zero dimensions give a square of 240, and never reach the divisions below.
  if (!width || !height) return { width: LEAST.height, height: LEAST.height };
  // A picture is never enlarged by the scale, only by the least size. One of 1000 x 500 gets the
  // scale 0.32 and becomes 320 x 160, and the height is then raised to 240; the picture covers
  // that box and is cropped.
  const scale = Math.min(1, LONGEST / width, LONGEST / height);
  return { width: Math.max(LEAST.width, width * scale), height: Math.max(LEAST.height, height * scale) };
}

/** By their addresses. They come from the device when they are scrolled to again, and wait for nothing. */
const loaded = new Set<string>();

type Props = { attachment: Attachment; showAttachment?: (attachment: Attachment) => void };

export function AttachedImage({ attachment, showAttachment }: Props) {
  const { codeBackground } = useColors();
  const context = useMessageContext();
  const { image_url, image_dimensions, title, description } = attachment;
  const url = String(image_url);
  const { status, isHere, loadAgain, key, ...loading } = useMediaSource(url, context);
  // Read once on mounting: a picture scrolled away and mounted again starts as loaded, and shows
  // no SlowSign.
  const [isLoaded, setLoaded] = useState(() => loaded.has(url));
  const elsewhere = addressElsewhere(url, context.baseUrl);
  const hasFrozen = useHasFrozen(elsewhere);
  // A frozen picture is held back even with the status "shown", and since that is not "failed",
  // UnshownFile takes its place without a retry.
  const isShown = status === 'shown' && !hasFrozen;
  const { isDue, frame } = useTurnToLoad('picture', isLoaded || isHere || !isShown, key);
  // The address is passed only while Picture is really mounted, which needs both its turn and
  // leave to be shown.
  const onLoadEnd = useNoteOfDrawing(isDue && isShown ? elsewhere : undefined);
  const shape = [styles.image, findSize(image_dimensions), { backgroundColor: codeBackground }];
  return (
    <>
      {!isShown ? (
        <View style={shape}>
          {status === 'failed' ? (
            <TryAgain onPress={loadAgain} onLongPress={context.onLongPress} testID="message-image-retry" />
          ) : (
            <UnshownFile {...context} link={url} name={title} />
          )}
        </View>
      ) : (
        <MessagePartTouchable
          ref={frame}
          onPress={showAttachment && (() => showAttachment(attachment))}
          accessibilityRole="image"
          accessibilityLabel={title}
          style={styles.frame}
          testID="message-image"
        >
          {isDue ? (
            <Picture
              key={key}
              {...loading}
              onLoad={() => {
                // The set serves later mounts, but changing it renders nothing; the state below is
                // what takes SlowSign away now.
                loaded.add(url);
                setLoaded(true);
              }}
              onLoadEnd={onLoadEnd}
              // A browser may let one that is out of sight wait, and with it those that wait for their turn.
              loading="eager"
              contentFit="cover"
              // Of a long screenshot the beginning tells what it is.
              contentPosition="top"
              accessibilityLabel=""
              draggable={false}
              style={shape}
            />
          ) : (
            <View style={shape} />
          )}
          {!isLoaded && <SlowSign />}
        </MessagePartTouchable>
      )}
      <Markdown msg={description} isNamed style={styles.description} />
    </>
  );
}

/** A picture that comes soon needs none, which would only flash. */
function SlowSign() {
  const { bubbleAuxiliary } = useColors();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER);
    // A picture that loads within the 500 ms unmounts this component, and clearing the timer keeps
    // it from setting state afterwards.
    return () => clearTimeout(timer);
  }, []);
  return isSlow ? <LoadingIndicator absolute color={bubbleAuxiliary} /> : null;
}

const styles = StyleSheet.create({
  frame: { maxWidth: '100%' },
  image: { maxWidth: '100%', borderRadius: 4, borderWidth: 1, borderColor: 'white' },
  description: { fontSize: 12, lineHeight: 18 },
});
