/*
 * Draws a video in a message as a frame with its first picture, a mark for the state of the file
 * and its size. Two things load apart from each other: the thumbnail, which waits for its turn and
 * gives the frame its height, and the file, which a press asks for. Once the file has a path, a
 * press hands that path to the player's screen instead. The heights live outside the component and
 * are shared by all messages with the same address.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { Attachment } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { NavigationService } from '@/navigation/NavigationService';
import { Refusal } from '@/platform/refusal';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { sharedStyles } from '@/ui/sharedStyles';

import { Markdown } from '../../markdown/Markdown';
import { useMessageContext } from '../../MessageContext';
import { MessagePartTouchable } from '../../MessagePartTouchable';
import { type MediaFile, useMediaFile } from '../mediaFile';
import { pictureSource } from '../pictureSource';
import { useTurnToLoad } from '../useTurnToLoad';
import { shortSize } from './fileSize';
import { hasThumbnail, VideoThumbnail } from './VideoThumbnail';

/**
 * The width is fixed. 200 is the height until the first picture is known, and 80 and 320 are the
 * bounds of what its shape can make of it.
 */
const WIDTH = 160;
const HEIGHT = 200;
const LOWEST = 80;
const HIGHEST = 320;

/** Heights by address: a message that is scrolled to again stands as it was left. */
const heights = new Map<string, number>();

/**
 * Stands outside the component, so that `useMediaFile` gets the same function at every render.
 * Other errors raise no alert here.
 */
const onFailure = (error: unknown) => {
  // The server answered, but not with the file.
  if (error instanceof Refusal) showErrorAlert('文件已过期或删除', i18n.t('Oops'));
};

/** A video by its first picture. One press downloads it, the next one plays it. */
export function VideoMessage({ attachment }: { attachment: Attachment }) {
  const { video_url, video_size, title, description } = attachment;
  const url = String(video_url);
  const { videoBackground, buttonText } = useColors();
  const { user, baseUrl, findMessageId } = useMessageContext();
  // Must stay the same object between renders: the thumbnail's effect depends on `headers`, and
  // new ones would release its player and begin again.
  const source = useMemo(() => pictureSource(url, { user, baseUrl }), [url, user, baseUrl]);
  const { file, download } = useMediaFile(url, { onFailure });
  // Looked up by the address as the message has it, whereas thumbnails are kept by `source.uri`,
  // which is built with the user's id and token.
  const [height, setHeight] = useState(heights.get(url) ?? HEIGHT);
  // With a kept thumbnail this is true from the first render, so no turn is taken and the picture
  // is drawn without waiting.
  const [isLoaded, setLoaded] = useState(() => hasThumbnail(source.uri));
  // Only one video has its turn at a time. `onEnd` sets `isLoaded`, which ends the turn. As it
  // also comes after a failure, a video without a picture doesn't hold up the next one.
  const { isDue, frame } = useTurnToLoad('video', isLoaded);

  const press = () => {
    // Asks for the path, not for the status, so that a press after a failure tries again.
    if (!file.path) return void download();
    const params = { videoPath: file.path, findMessageId, file: { link: url, name: title } };
    NavigationService.navigate('VideoPlayerView', params);
  };

  return (
    <>
      <MessagePartTouchable
        ref={frame}
        onPress={press}
        accessibilityLabel={title}
        aria-busy={file.status === 'loading'}
        style={[styles.frame, { height, backgroundColor: videoBackground }]}
        testID={`video-message-${file.status}`}
      >
        {isDue && (
          <VideoThumbnail
            source={source}
            onLoad={(size) => {
              // Keeps the shape of the video within the bounds: 1920 by 1080 gives 160 * 1080 /
              // 1920 = 90, and 1080 by 2400 would give 356 and is held at 320. The picture covers
              // the frame, so what doesn't fit is cut off.
              const fitting = Math.max(LOWEST, Math.min(HIGHEST, (WIDTH * size.height) / size.width));
              heights.set(url, fitting);
              setHeight(fitting);
            }}
            onEnd={() => setLoaded(true)}
          />
        )}
        <View style={styles.mark}>
          <Mark status={file.status} />
        </View>
        {video_size !== undefined && file.status !== 'ready' && (
          <Text style={[sharedStyles.textRegular, styles.size, { color: buttonText }]}>
            {shortSize(video_size)}
          </Text>
        )}
      </MessagePartTouchable>
      <Markdown msg={description} isNamed style={styles.description} />
    </>
  );
}

/**
 * A file that is neither loading, failed nor ready is still to be fetched, and gets the download
 * sign.
 */
function Mark({ status }: Pick<MediaFile, 'status'>) {
  const { buttonText, dangerColor } = useColors();
  if (status === 'loading') return <LoadingIndicator color={buttonText} style={styles.loading} />;
  if (status === 'failed') return <CustomIcon name="warning" size={20} color={dangerColor} />;
  return <CustomIcon name={status === 'ready' ? 'play-filled' : 'download'} size={24} color={buttonText} />;
}

/**
 * The thumbnail fills the frame absolutely, and `overflow` cuts it to the round corners. The mark
 * and the size come after it in the tree and so lie on top.
 */
const styles = StyleSheet.create({
  frame: {
    width: WIDTH,
    borderRadius: 4,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  mark: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    // Readable on any picture, in every theme.
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  loading: { flex: 0, padding: 0 },
  size: {
    position: 'absolute',
    end: 10,
    bottom: 10,
    paddingHorizontal: 4,
    borderRadius: 4,
    overflow: 'hidden',
    fontSize: 10,
    lineHeight: 16,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  description: { fontSize: 12, lineHeight: 18 },
});
