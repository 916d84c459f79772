/*
 * Takes the first picture of a video with a player that is never shown, and keeps the latest ones
 * in memory by address. Without a kept picture, the effect waits for the player to be ready, makes
 * one and puts it into the state. That runs the effect again, which keeps the picture and tells
 * the parent.
 */
import { Image } from 'expo-image';
import { createVideoPlayer, type VideoThumbnail as Picture } from 'expo-video';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';

import type { HasThumbnail, VideoThumbnailComponent } from './VideoThumbnail.types';

/** Sharp on any screen at the width that a message gives it. */
const WIDEST = 480;

/** Those seen last are not made anew when their messages are scrolled by. Each takes one or two megabytes. */
const KEPT = 12;
const known = new Map<string, Picture>();

function keep(uri: string, picture: Picture) {
  // A map keeps the order of insertion, and setting a known key would leave it at its old place.
  // Removed first, it moves to the end, so the first key is the one unused for longest, and a 13th
  // picture pushes it out.
  known.delete(uri);
  known.set(uri, picture);
  if (known.size > KEPT) known.delete(known.keys().next().value!);
}

export const hasThumbnail: HasThumbnail = (uri) => known.has(uri);

export const VideoThumbnail: VideoThumbnailComponent = ({ source, onLoad, onEnd }) => {
  const { uri, headers } = source;
  const [picture, setPicture] = useState(known.get(uri));
  // Calls the latest callbacks without being a dependency. The parent passes new ones at each
  // render, which would otherwise restart the player.
  const tell = useEffectEvent((made: Picture | undefined) => {
    if (made) onLoad({ width: made.width, height: made.height });
    onEnd?.();
  });

  useEffect(() => {
    if (picture) {
      keep(uri, picture);
      return tell(picture);
    }
    const player = createVideoPlayer({ uri, headers });
    let isShown = true;
    const subscription = player.addListener('statusChange', async ({ status }) => {
      if (status === 'error') tell(undefined);
      if (status !== 'readyToPlay') return;
      // The player can become ready more than once, but one picture is enough.
      subscription.remove();
      // A failure becomes an empty list, so it ends like a video that yields no picture: `onEnd`
      // without `onLoad`.
      const [made] = await player.generateThumbnailsAsync([0], { maxWidth: WIDEST }).catch(() => []);
      if (!isShown) return;
      if (!made) return tell(undefined);
      setPicture(made);
    });
    // Also runs once the picture is set, so the player is gone as soon as it has served. `isShown`
    // goes first, to silence a picture still being made.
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
