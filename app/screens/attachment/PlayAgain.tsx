import type { VideoPlayer } from 'expo-video';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

/** A video that begins, or begins again, rests for less, in milliseconds. */
const SHORT_REST = 500;

/** Starts a video that should play and doesn't: a call or a break has stopped it, or a browser waits for a press. */
export function PlayAgain({ player }: { player: VideoPlayer }) {
  const { previewTintColor } = useColors();
  const [isAtRest, setAtRest] = useState(false);

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const look = () => {
      clearTimeout(timer);
      timer = setTimeout(() => setAtRest(!player.playing), SHORT_REST);
    };
    // Nobody tells of a start that was refused.
    look();
    const subscription = player.addListener('playingChange', look);
    return () => {
      clearTimeout(timer);
      subscription.remove();
    };
  }, [player]);

  if (!isAtRest) return null;
  return (
    <Touchable
      onPress={() => {
        setAtRest(false);
        player.play();
      }}
      accessibilityLabel={i18n.t('Play_video')}
      style={styles.button}
      testID="video-player-play"
    >
      <CustomIcon name="play-filled" size={32} color={previewTintColor} />
    </Touchable>
  );
}

const SIZE = 64;

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    top: '50%',
    alignSelf: 'center',
    width: SIZE,
    height: SIZE,
    marginTop: -SIZE / 2,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
});
