import { useVideoPlayer, VideoView } from 'expo-video';
import { StyleSheet } from 'react-native';

/** A video of this device, at rest until the user starts it. */
export function KeptVideo({ uri }: { uri: string }) {
  const player = useVideoPlayer(uri);
  return <VideoView player={player} contentFit="contain" nativeControls style={styles.video} />;
}

const styles = StyleSheet.create({ video: { flex: 1, width: '100%' } });
