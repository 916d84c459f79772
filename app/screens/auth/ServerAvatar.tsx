/*
 * Shows a server's picture in a place of fixed height, with a pie for the progress while it loads.
 * Picture goes from loading to loaded or failed, and a failure is final for that mount. Without an
 * image the place stays empty, so what follows it doesn't move.
 */
import { Image } from 'expo-image';
import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { device } from '@/platform/device';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { ProgressPie } from './ProgressPie';

const SIZE = 96;

type Props = { url: string; image?: string };

/** A server's picture, or the first letter of its address where the picture can't be loaded. */
export const ServerAvatar = memo(function ServerAvatar({ url, image }: Props) {
  // Another address or image gives another key and so a fresh Picture. Otherwise the progress and
  // the failure of the former one would stick to it.
  return (
    <View style={styles.place}>{image ? <Picture key={url + image} url={url} image={image} /> : null}</View>
  );
});

function Picture({ url, image }: Required<Props>) {
  const { dangerColor, buttonText, actionTintColor } = useColors();
  // A share from 0 to 1: 512 of 2048 bytes give 0.25. An unknown total of 0 counts as 0 instead of
  // being divided by, and onLoad sets 1, which removes the pie.
  const [loaded, setLoaded] = useState(0);
  const [hasFailed, setFailed] = useState(false);

  if (hasFailed) {
    // Destructuring a string takes its first character, here the one after the scheme.
    const [initial] = url.replace(/https?:\/\//, '');
    return (
      <View style={[styles.picture, { backgroundColor: dangerColor }]} testID="server-avatar-initial">
        <Text style={[sharedStyles.textBold, styles.initial, { color: buttonText }]}>{initial}</Text>
      </View>
    );
  }
  return (
    <View style={styles.picture}>
      <Image
        source={`${url}/${image}`}
        contentFit="cover"
        accessibilityLabel=""
        style={StyleSheet.absoluteFill}
        onProgress={({ loaded: part, total }) => setLoaded(total > 0 ? part / total : 0)}
        onLoad={() => setLoaded(1)}
        onError={() => setFailed(true)}
        testID="server-avatar"
      />
      {loaded < 1 ? <ProgressPie part={loaded} size={40} color={actionTintColor} /> : null}
    </View>
  );
}

/**
 * On a phone the place is 96 + 64 = 160 high with the picture at its lower edge; on a tablet just
 * 96.
 */
const styles = StyleSheet.create({
  place: {
    width: '100%',
    height: device.isTablet ? SIZE : SIZE + 64,
    marginBottom: 16,
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  picture: {
    width: SIZE,
    height: SIZE,
    borderRadius: 6,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  initial: { fontSize: 42 },
});
