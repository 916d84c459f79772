import { Image } from 'expo-image';
import { createVideoPlayer, type VideoThumbnail as Picture } from 'expo-video';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';

import type { VideoThumbnailComponent } from './VideoThumbnail.types';

/** Sharp on any screen at the width that a message gives it. */
const WIDEST = 480;

/** Made once, however often a message is scrolled by. */
const known = new Map<string, Picture>();

export const VideoThumbnail: VideoThumbnailComponent = ({ source, onLoad, onEnd }) => {
  const { uri, headers } = source;
  const [picture, setPicture] = useState(known.get(uri));
  const tell = useEffectEvent((made: Picture | undefined) => {
    if (made) onLoad({ width: made.width, height: made.height });
    onEnd?.();
  });

  useEffect(() => {
    if (picture) return tell(picture);
    const player = createVideoPlayer({ uri, headers });
    let isShown = true;
    const subscription = player.addListener('statusChange', async ({ status }) => {
      if (status === 'error') tell(undefined);
      if (status !== 'readyToPlay') return;
      subscription.remove();
      const [made] = await player.generateThumbnailsAsync([0], { maxWidth: WIDEST }).catch(() => []);
      if (!isShown) return;
      if (!made) return tell(undefined);
      known.set(uri, made);
      setPicture(made);
    });
    return () => {
      isShown = false;
      subscription.remove();
      player.release();
    };
  }, [picture, uri, headers]);

  return picture ? (
    <Image source={picture} contentFit="cover" accessibilityLabel="" style={StyleSheet.absoluteFill} />
  ) : null;
};
