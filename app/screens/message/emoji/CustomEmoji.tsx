import { Image } from 'expo-image';
import { memo } from 'react';
import { Platform, StyleSheet, View, type ViewStyle } from 'react-native';

import { encodePart } from '@/lib/encodePart';
import { type RootState, useAppSelector } from '@/store';

export type CustomEmojiRecord = { name?: string; content?: string; extension?: string };

const selectServer = ({ share, server }: RootState) => share.server.server || server.server;

type Props = { emoji: CustomEmojiRecord; size: number };

/** A picture that the server's people use as an emoji. */
export const CustomEmoji = memo(function CustomEmoji({ emoji, size }: Props) {
  const server = useAppSelector(selectServer);
  const name = emoji.content || emoji.name;
  if (!name) return null;
  return (
    <View style={[styles.place, { width: size, height: size }]}>
      <Image
        source={`${server}/emoji-custom/${encodePart(name)}.${emoji.extension}`}
        priority="high"
        contentFit="contain"
        draggable={false}
        accessibilityLabel={`:${name}:`}
        style={styles.picture}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  // Phones set a picture within a text on its line by themselves; a browser hangs it below.
  place: Platform.select({ web: { verticalAlign: 'middle' } as ViewStyle, default: {} }),
  picture: { width: '100%', height: '100%' },
});
