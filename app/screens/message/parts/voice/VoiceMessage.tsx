/*
 * Shows a clip as a bubble that is longer for a longer sound, plays it by a press and moves within
 * it by a drag. `VoiceMessage` decides where the sound comes from: one on the user's own server is
 * downloaded ahead and played from the device, one from elsewhere is played from its address.
 * `VoiceClip` draws the bubble. Both follow the shared `voicePlayer` by the same `url`, so no
 * state of the playing is passed between them. What can't be played is handed to `openFile`.
 */
import { useMemo, useState } from 'react';
import { PanResponder, StyleSheet, Text, View } from 'react-native';

import type { Attachment } from '@/database';
import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { device } from '@/platform/device';
import { files } from '@/platform/files';
import { layoutDirection } from '@/platform/layoutDirection';
import { useColors, useTheme } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { OwnBubbleContext, useBubbleColors } from '../../bubbleColors';
import { Markdown } from '../../markdown/Markdown';
import { useMessageContext } from '../../MessageContext';
import { MessagePartTouchable } from '../../MessagePartTouchable';
import { recordedSeconds } from '../attachmentName';
import { useMediaFile } from '../mediaFile';
import { openFile } from '../openFile';
import { addressElsewhere } from '../pictureSource';
import { SoundIcon } from './SoundIcon';
import { usePlayback, voicePlayer } from './voicePlayer';

/** A shorter movement of the finger is a press. */
const DRAG_FROM = 6;
/** On a narrower bubble there is nothing to aim at. */
const ROOM_FOR_TRACK = 70;

/** Grows with the length of the clip, ever more slowly. */
const waveWidth = (seconds: number) => 20 + 210 * Math.atan(seconds / 60);

/** In bare AAC, as phones record it, Android's player knows no place but the beginning. */
const canSeek = (url: string) => !(device.isAndroid && /\.aac$/i.test(url));

type Props = { attachment: Attachment; isOwn: boolean };

/** A clip to be heard by a press. While it plays, a drag along the bubble leads to another place in it. */
export function VoiceMessage({ attachment, isOwn }: Props) {
  const url = String(attachment.audio_url);
  const { dangerColor } = useColors();
  const { theme } = useTheme();
  const { user, baseUrl } = useMessageContext();
  // It may be of any size, and is loaded only as it is heard.
  const elsewhere = addressElsewhere(url, baseUrl);
  // A clip from elsewhere thus has no path unless it is asked for, and `press` goes on to its
  // address.
  const { file, download } = useMediaFile(url, { isEager: !elsewhere });
  const playback = usePlayback(url);

  // Given to the player for a sound that it can't play. `isUnshown` keeps `openFile` from putting
  // its own toast over this one, and tells it that showing the file has been tried.
  const handOver = () => {
    AppEventEmitter.emit('Toast', { message: i18n.t('File_not_played') });
    void openFile({ link: url, name: attachment.title, user, baseUrl, theme, isUnshown: true });
  };

  // If the length was recorded with the attachment, its description is not shown below the bubble.
  // Otherwise the length is what the player finds out, and the description is drawn as a caption.
  const recorded = recordedSeconds(attachment);
  const length = recorded ?? playback.duration;

  // The order matters. A failed download is tried again first. A playing clip must be stopped
  // before the path is looked at, since it still has one and would be started anew. While the
  // user's own server is still sending the file, no case fits and a press does nothing.
  const press = () => {
    if (file.status === 'failed') void download();
    else if (playback.isPlaying) voicePlayer.stop();
    else if (file.path) voicePlayer.play(url, files.uri(file.path), handOver);
    else if (elsewhere) voicePlayer.play(url, elsewhere, handOver);
  };

  return (
    <>
      <View style={[styles.row, isOwn && styles.ownRow]}>
        <OwnBubbleContext value={isOwn}>
          <VoiceClip length={length} isOwn={isOwn} url={url} onPress={press} />
        </OwnBubbleContext>
        {file.status === 'loading' && <LoadingIndicator size="small" style={styles.loading} />}
        {file.status === 'failed' && (
          <Touchable
            onPress={download}
            accessibilityLabel={i18n.t('Try_again')}
            style={styles.retry}
            testID="voice-message-retry"
          >
            <CustomIcon name="warning" size={20} color={dangerColor} />
          </Touchable>
        )}
      </View>
      {recorded === undefined && <Markdown msg={attachment.description} isNamed style={styles.description} />}
    </>
  );
}

type ClipProps = {
  /** In seconds. */
  length: number;
  isOwn: boolean;
  /** What the player knows the sound by. */
  url: string;
  /**
   * Not called for the press that a browser reports at the end of a drag.
   */
  onPress: () => void;
};

export function VoiceClip({ length, isOwn, url, onPress }: ClipProps) {
  const { bubble, borderColor, bodyText } = useBubbleColors();
  const { isPlaying, position, duration } = usePlayback(url);
  const [width, setWidth] = useState(0);
  // The player's duration counts as soon as it isn't zero, so that the track and the drag fit the
  // sound itself. The label and the width of the bubble keep to `length`.
  const total = duration || length;
  // Holds the state of a drag. The position changes while a finger moves, and a new object at each
  // render would forget where the drag began.
  const seeking = useMemo(() => createSeeking(url, total, width), [url, total, width]);
  // Without a length there is nothing to divide by, and a position past the end still counts as
  // the end.
  const done = total ? Math.min(1, position / total) : 0;

  // A clip of 60 seconds asks for 20 + 210 * atan(1), about 185 points, but may be squeezed in a
  // narrow row. So the width is measured once it is laid out, and both the track and the drag go
  // by that. The pan handlers sit around the touchable, so a drag can take the finger over from
  // it.
  return (
    <View {...seeking.panHandlers} style={styles.shrinking}>
      <MessagePartTouchable
        onPress={() => seeking.isHeld() || onPress()}
        accessibilityLabel={`${i18n.t('Audio')} ${Math.round(length)}″`}
        accessibilityState={{ selected: isPlaying }}
        pressedStyle={styles.pressed}
        style={styles.area}
        testID="voice-message"
      >
        <View style={[styles.bubble, isOwn && styles.ownRow, { backgroundColor: bubble, borderColor }]}>
          <View
            onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
            style={[styles.wave, isOwn && styles.ownRow, { width: waveWidth(length) }]}
          >
            <SoundIcon isPlaying={isPlaying} color={bodyText} isMirrored={isOwn} />
            {isPlaying && width >= ROOM_FOR_TRACK && (
              <Track color={bodyText} done={done} isDraggable={canSeek(url)} />
            )}
          </View>
          <Text style={[sharedStyles.textRegular, styles.length, { color: bodyText }]}>
            {`${Math.round(length)}＂`}
          </Text>
        </View>
      </MessagePartTouchable>
    </View>
  );
}

/**
 * `done` runs from 0 to 1.
 */
type TrackProps = { color: string; done: number; isDraggable: boolean };

/**
 * Placed by `start`, so it fills from the right in a right-to-left layout. The mark is 10 wide and
 * drawn back by 5, which puts its middle on the end of the line.
 */
const Track = ({ color, done, isDraggable }: TrackProps) => (
  <View style={styles.track} testID="voice-message-track">
    <View style={[styles.line, styles.rest, { backgroundColor: color }]} />
    <View style={[styles.line, { backgroundColor: color, width: `${done * 100}%` }]} />
    {isDraggable && <View style={[styles.mark, { backgroundColor: color, start: `${done * 100}%` }]} />}
  </View>
);

/** Lets a drag along the line move the place that is heard. */
function createSeeking(url: string, total: number, width: number) {
  // Seconds for each point of movement, negative where the line runs to the left. With 30 seconds
  // on 150 points it is 0.2: a drag of 40 to the right from second 10 leads to 18, or to 2 in a
  // right-to-left layout. Before the layout the width is 0 and the result is of no use, but no
  // drag begins below `ROOM_FOR_TRACK`.
  const perPoint = ((layoutDirection.isRTL() ? -1 : 1) * total) / width;
  let from = 0;
  let isHeld = false;
  // Ends the hold only after the events at hand, so the bubble's `onPress` still finds it and
  // drops the press.
  const letGo = () => {
    // A browser still tells of a press when the drag has ended.
    setTimeout(() => {
      isHeld = false;
    });
  };
  const { panHandlers } = PanResponder.create({
    // The finger must go further sideways than up or down, so that scrolling stays with the list:
    // 8 across and 5 down begins a drag, 8 across and 10 down doesn't. A clip that isn't playing
    // can't be dragged.
    onMoveShouldSetPanResponder: (_, { dx, dy }) =>
      Math.abs(dx) > Math.max(DRAG_FROM, Math.abs(dy)) &&
      width >= ROOM_FOR_TRACK &&
      canSeek(url) &&
      voicePlayer.read(url).isPlaying,
    onPanResponderGrant: () => {
      isHeld = true;
      // Fixed for the whole drag, because `dx` adds up from its beginning. Added to the current
      // position, the same way would be counted again at each move.
      from = voicePlayer.read(url).position;
    },
    // Kept between 0 and the end, however far the finger goes beyond the bubble.
    onPanResponderMove: (_, { dx }) =>
      voicePlayer.seek(url, Math.max(0, Math.min(total, from + dx * perPoint))),
    onPanResponderRelease: letGo,
    onPanResponderTerminate: letGo,
    // Otherwise a list around the message could take over in the middle of a drag.
    onPanResponderTerminationRequest: () => false,
  });
  // A function, because the object outlives many renders: a plain value would stay false as it was
  // when the object was made.
  return { panHandlers, isHeld: () => isHeld };
}

/**
 * The bubble's 36 and the padding of 4 on both sides make the 44 of `area`. Its margins of -4 take
 * 8 back, so a row takes up no more than the 36 that are seen.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  ownRow: { flexDirection: 'row-reverse' },
  shrinking: { flexShrink: 1 },
  // As high as a finger, without looking it.
  area: { paddingVertical: 4, marginVertical: -4, minHeight: 44 },
  pressed: { opacity: 0.9 },
  bubble: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 36,
    minWidth: 50,
    gap: 6,
    paddingHorizontal: 10,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 5,
  },
  wave: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: 10 },
  length: { fontSize: 12, lineHeight: 18 },
  loading: { flex: 0, padding: 8 },
  retry: { width: 44, height: 44, marginVertical: -4, alignItems: 'center', justifyContent: 'center' },
  track: { flex: 1, height: 10, justifyContent: 'center', marginEnd: 5 },
  line: { position: 'absolute', start: 0, height: 2, borderRadius: 1 },
  rest: { end: 0, opacity: 0.25 },
  mark: { position: 'absolute', width: 10, height: 10, marginStart: -5, borderRadius: 5 },
  description: { fontSize: 12, lineHeight: 18 },
});
