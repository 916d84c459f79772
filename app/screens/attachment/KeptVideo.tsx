import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';

import { useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';

/** A video of this device, at rest until the user starts it. */
export function KeptVideo({ uri }: { uri: string }) {
  const player = useVideoPlayer(uri);
  const isBehindLock = useAppSelector(isLocked);
  useEffect(() => {
    if (isBehindLock) player.pause();
  }, [player, isBehindLock]);
  return <VideoView player={player} contentFit="contain" nativeControls style={styles.video} />;
}

const styles = StyleSheet.create({ video: { flex: 1, width: '100%' } });
