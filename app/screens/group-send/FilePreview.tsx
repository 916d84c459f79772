/*
 * Draws one file of a group send according to its kind: a picture, a video that opens the player,
 * a voice clip that plays in place, or an icon with name and type. Pictures and videos take their
 * shape from the dimensions that loading reports. Everything reads the local copy at `file.path`,
 * so that copy has to exist for as long as the preview is shown.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { NavigationService } from '@/navigation/NavigationService';
import { files } from '@/platform/files';
import { VideoThumbnail } from '@/screens/message/parts/video/VideoThumbnail';
import { VoiceClip } from '@/screens/message/parts/voice/VoiceMessage';
import { usePlayback, voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { isAudio, isImage, isVideo } from '@/screens/share/types';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import type { Size } from '@/ui/ImageViewer/zoom';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import type { PendingFile } from './usePendingFiles';

const SIDE = 160;
/** Of a picture far from square, so that there is something to see. */
const SHORTEST = 24;

type Props = { file: PendingFile };

/** What was sent, as a picture, a sound or its mere type. */
export function FilePreview({ file }: Props) {
  // The first check that matches decides, and a file that matches none is shown as a document.
  if (isVideo(file)) return <Video file={file} />;
  if (isImage(file)) return <Picture file={file} />;
  if (isAudio(file)) return <Voice file={file} />;
  return <Document file={file} />;
}

/** The longer side fills the square. */
function fit({ width, height }: Partial<Size>): Size {
  // Unknown or zero dimensions give the full square, which also keeps the division below from
  // yielding Infinity or NaN.
  if (!width || !height) return { width: SIDE, height: SIDE };
  // A picture of 320 × 240 gets the scale 0.5 and becomes 160 × 120. One of 1600 × 80 would become
  // 160 × 8, so its height is raised to 24, and `cover` crops the sides instead of distorting it.
  const scale = SIDE / Math.max(width, height);
  return { width: Math.max(SHORTEST, width * scale), height: Math.max(SHORTEST, height * scale) };
}

function Picture({ file }: Props) {
  // Starts with the dimensions the file itself may carry, so that the frame need not jump when
  // `onLoad` brings those of the loaded image.
  const [size, setSize] = useState<Partial<Size>>(file);
  return (
    <Image
      source={files.uri(file.path)}
      onLoad={({ source }) => setSize(source)}
      contentFit="cover"
      accessibilityLabel={file.name}
      style={[styles.picture, styles.framed, fit(size)]}
    />
  );
}

function Video({ file }: Props) {
  const { videoBackground, buttonText } = useColors();
  // Stays undefined until the thumbnail has loaded, and the whole button is hidden until then. The
  // width is fixed afterwards and the height follows: 1080 × 1920 gives 160 × 284, so unlike a
  // picture an upright video outgrows the square.
  const [size, setSize] = useState<Size>();
  const play = () => NavigationService.navigate('VideoPlayerView', { videoPath: file.path });
  return (
    // Nothing shows of a video that gives no picture.
    <Touchable
      onPress={play}
      accessibilityLabel="录像"
      style={[
        styles.picture,
        { backgroundColor: videoBackground },
        size ? { width: SIDE, height: (SIDE * size.height) / size.width } : styles.unknown,
      ]}
    >
      <VideoThumbnail source={{ uri: files.uri(file.path) }} onLoad={setSize} />
      <CustomIcon name="play-filled" size={48} color={buttonText} style={styles.play} />
    </Touchable>
  );
}

function Voice({ file: { path, description } }: Props) {
  // The path identifies the clip to the shared player, so the button stops the sound only if this
  // very file is playing.
  const { isPlaying, duration } = usePlayback(path);
  const press = () => (isPlaying ? voicePlayer.stop() : voicePlayer.play(path, files.uri(path)));
  // A recording carries its seconds as text in `description`, "7" for example. A chosen audio file
  // without one falls back to the duration that playback reports.
  return <VoiceClip length={Number(description ?? duration)} isOwn={false} url={path} onPress={press} />;
}

function Document({ file }: Props) {
  const { tintColor, bodyText, auxiliaryText } = useColors();
  return (
    <View style={styles.document}>
      <CustomIcon name="file" size={36} color={tintColor} />
      <View style={styles.lines}>
        <Text style={[sharedStyles.textRegular, styles.name, { color: bodyText }]}>{file.name}</Text>
        <Text style={[sharedStyles.textRegular, styles.type, { color: auxiliaryText }]}>
          文件类型：{file.type}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    overflow: 'hidden',
  },
  framed: { borderWidth: 1, borderColor: '#ffffff' },
  unknown: { display: 'none' },
  play: { opacity: 0.7 },
  document: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  lines: { flexShrink: 1 },
  name: { fontSize: 14, lineHeight: 20 },
  type: { fontSize: 12, lineHeight: 18 },
});
