import { useIsFocused } from '@react-navigation/native';
import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet } from 'react-native';

import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { useAppSelector } from '@/store';
import { isLocked } from '@/store/selectors';

type Props = {
  source: { uri: string; headers?: Record<string, string> };
  onLoad: () => void;
  onError: () => void;
};

/** Plays a video from where it lies, with the system's own controls, while its screen is in front. */
export function AttachedVideo({ source, onLoad, onError }: Props) {
  const player = useVideoPlayer(source);
  const isBehindLock = useAppSelector(isLocked);
  const isInFront = useIsFocused() && !isBehindLock;

  const report = useEffectEvent((status: string) => {
    if (status === 'readyToPlay') onLoad();
    if (status === 'error') onError();
  });
  useEffect(() => {
    const subscription = player.addListener('statusChange', ({ status }) => report(status));
    report(player.status);
    return () => subscription.remove();
  }, [player]);

  useEffect(() => {
    if (!isInFront) return player.pause();
    voicePlayer.stop();
    player.play();
  }, [player, isInFront]);

  return <VideoView player={player} contentFit="contain" nativeControls style={styles.video} />;
}

const styles = StyleSheet.create({ video: { flex: 1, width: '100%', height: '100%' } });
