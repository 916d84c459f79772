import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';

import { soundSession } from '@/platform/soundSession';
import { useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';

import { useVideoReport } from './useVideoReport';

type Props = { uri: string; /** There are no pictures to be seen. */ onFailure: () => void };

/** A video of this device, at rest until the user starts it. */
export function KeptVideo({ uri, onFailure }: Props) {
  const player = useVideoPlayer(uri);
  useEffect(() => soundSession.hold(), []);
  const view = useRef<VideoView>(null);
  useVideoReport(player, view, (outcome) => outcome !== 'seen' && onFailure());
  const isBehindLock = useAppSelector(isLocked);
  useEffect(() => {
    if (isBehindLock) player.pause();
  }, [player, isBehindLock]);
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

// In a browser an upright video is otherwise as high as its own picture, and pushes away what stands below.
const styles = StyleSheet.create({ video: { flex: 1, minHeight: 0, width: '100%' } });
