/*
 * Plays an attached video while its screen is focused and the app isn't locked. The player, shared
 * with the view and the outcome report, starts and pauses with that one condition, and holds the
 * sound session from mount on.
 */
import { useIsFocused } from '@react-navigation/native';
import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';

import { soundSession } from '@/platform/soundSession';
import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';
import type { PictureSource } from '@/ui/Picture.types';

import { useVideoReport, type VideoOutcome } from './useVideoReport';

type Props = {
  source: PictureSource;
  onOutcome: (outcome: VideoOutcome) => void;
};

/** Plays a video from where it lies, with the system's own controls, while its screen is in front. */
export function AttachedVideo({ source, onOutcome }: Props) {
  const player = useVideoPlayer(source);
  useEffect(() => soundSession.hold(), []);
  const isBehindLock = useAppSelector(isLocked);
  // The hook stands first because it has to run on each render; after `&&` it would be skipped
  // behind the lock.
  const isInFront = useIsFocused() && !isBehindLock;

  const view = useRef<VideoView>(null);
  useVideoReport(player, view, onOutcome);

  useEffect(() => {
    // A voice message is stopped before the video starts, so the two don't sound together.
    if (!isInFront) return player.pause();
    voicePlayer.stop();
    player.play();
  }, [player, isInFront]);

  return (
    <VideoView
      ref={view}
      player={player}
      contentFit="contain"
      playsInline
      nativeControls
      style={styles.video}
    />
  );
}

const styles = StyleSheet.create({ video: { flex: 1, width: '100%', height: '100%' } });
