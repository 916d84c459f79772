/*
 * Draws a row of small previews, each with a button that removes its file, and nothing at all when
 * there are no files. A press on a preview or its button hands the file itself back to the owner,
 * which holds the list. Inside a preview the file's type decides between the picture, a frame of
 * the video and a plain glyph, and a drawing that fails falls back to the glyph.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { isExtension } from '@/platform/extensionWindow';
import { files } from '@/platform/files';
import { VideoThumbnail } from '@/screens/message/parts/video/VideoThumbnail';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { Strip } from '@/ui/Strip';
import { Touchable } from '@/ui/Touchable';

import { isAudio, isImage, isVideo, type ShareAttachment } from './types';

type Press = (file: ShareAttachment) => void;
type Props = {
  attachments: ShareAttachment[];
  /** Absent where a press shows nothing. */
  onPress?: Press;
  onRemove: Press;
};

/**
 * A preview takes 8 of top margin and 64 of height, 72 in all, which leaves 2 to spare.
 */
const STRIP_HEIGHT = 74;

/** The files that are about to be sent, to take out what should stay behind. */
export function AttachmentStrip({ attachments, onPress, onRemove }: Props) {
  // An empty strip would still take up its height and the margin below.
  if (attachments.length === 0) return null;
  return (
    <Strip
      keyboardShouldPersistTaps="always"
      style={styles.strip}
      contentContainerStyle={styles.content}
      testID="attachment-strip"
    >
      {attachments.map((file) => (
        <Thumb
          key={file.path}
          file={file}
          onPress={onPress && (() => onPress(file))}
          onRemove={() => onRemove(file)}
        />
      ))}
    </Strip>
  );
}

type ThumbProps = { file: ShareAttachment; onPress?: () => void; onRemove: () => void };

/**
 * The remove button is a sibling of the picture, not its child: the picture clips its content, and
 * the button reaches 10 beyond its edge. Without onPress only the picture is disabled; removing
 * still works.
 */
function Thumb({ file, onPress, onRemove }: ThumbProps) {
  const { bodyText, auxiliaryBackground, backgroundColor, dangerColor, borderColor } = useColors();
  return (
    <View>
      <Touchable
        onPress={onPress}
        disabled={!onPress}
        accessibilityLabel={file.name}
        style={[styles.picture, { backgroundColor: auxiliaryBackground, borderColor }]}
        testID="attachment-strip-item"
      >
        <Picture file={file} />
        {file.refusal && <CustomIcon name="warning" size={20} color={dangerColor} style={styles.warning} />}
      </Touchable>
      <Touchable
        onPress={onRemove}
        hitSlop={BUTTON_HIT_SLOP}
        accessibilityLabel={i18n.t('Delete')}
        style={[styles.remove, { backgroundColor: bodyText, borderColor: auxiliaryBackground }]}
        testID="attachment-strip-remove"
      >
        <CustomIcon name="close" size={14} color={backgroundColor} />
      </Touchable>
    </View>
  );
}

/**
 * The first match wins, and whatever matches none gets the general glyph: `audio/mpeg` gives
 * `microphone`, `application/pdf` gives `file`.
 */
function findGlyph(file: ShareAttachment): GlyphName {
  if (isImage(file)) return 'image';
  if (isVideo(file)) return 'camera';
  return isAudio(file) ? 'microphone' : 'file';
}

function Picture({ file }: { file: ShareAttachment }) {
  const { tintColor, buttonText } = useColors();
  /** A kind of picture that this device can't draw, though others may. */
  const [isUnreadable, setUnreadable] = useState(false);
  // Changes only what lies over the thumbnail: a large glyph until the frame has loaded, then a
  // small badge in the corner. If it never loads, the large glyph stays.
  const [isFilmShown, setFilmShown] = useState(false);
  const uri = files.uri(file.path);
  // A failed load sets the flag, and the next render passes by this branch to the glyph. The flag
  // lasts as long as the preview, which is keyed by its path.
  if (isImage(file) && !file.isTooLargeToDraw && !isUnreadable) {
    return (
      <Image
        source={uri}
        contentFit="cover"
        enforceEarlyResizing={isExtension}
        accessibilityLabel=""
        onError={() => setUnreadable(true)}
        style={isExtension ? styles.fine : StyleSheet.absoluteFill}
      />
    );
  }
  // Pictures that were not drawn above end here too, as they are no videos, and so do all videos
  // on iOS.
  if (!isVideo(file) || device.isIOS) {
    return <CustomIcon name={findGlyph(file)} size={30} color={tintColor} />;
  }
  // The thumbnail is mounted from the start, even under the large glyph, because its own onLoad is
  // what brings the badge.
  return (
    <>
      <VideoThumbnail source={{ uri }} onLoad={() => setFilmShown(true)} />
      {isFilmShown ? (
        <CustomIcon name="camera-filled" size={20} color={buttonText} style={styles.video} />
      ) : (
        <CustomIcon name={findGlyph(file)} size={30} color={tintColor} />
      )}
    </>
  );
}

/**
 * Makes the 28 wide button 36 wide to the touch. It ends 10 beyond its picture, so of the gap of
 * 16 to the next one 6 are left, and 2 with this slop.
 */
const BUTTON_HIT_SLOP = 4;

/**
 * `fine` lays the picture out at double size and scales it back: inside the borders the place is
 * 62 wide, 31 more on either side make 124, and half of that is 62 again. The picture is thus read
 * for 124 instead of 62.
 */
const styles = StyleSheet.create({
  strip: { height: STRIP_HEIGHT, flexGrow: 0, marginBottom: 8 },
  // The last picture's button reaches beyond it too.
  content: { paddingStart: 8, paddingEnd: 24, gap: 16 },
  picture: {
    width: 64,
    height: 64,
    marginTop: 8,
    borderRadius: 2,
    borderWidth: 1,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  video: { position: 'absolute', start: 2, bottom: 2 },
  // What is read only as large as it is laid out fits in whole there: a narrow picture would be too coarse to fill the place.
  fine: {
    position: 'absolute',
    top: '-50%',
    bottom: '-50%',
    left: '-50%',
    right: '-50%',
    transform: [{ scale: 0.5 }],
  },
  warning: { position: 'absolute', end: 2, bottom: 2 },
  remove: {
    position: 'absolute',
    top: 0,
    end: -10,
    width: 28,
    height: 28,
    borderRadius: 14,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
