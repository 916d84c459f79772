/*
 * Lays the previews of a command side by side in a strip that floats above the composer. Which one
 * is active is decided by the caller; the list follows by scrolling there and by colouring its
 * border. A press hands the whole preview to `choose`.
 */
import { Image } from 'expo-image';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet } from 'react-native';

import type { CommandPreviewItem } from '@/client/operations/slashCommands';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { Strip } from '@/ui/Strip';
import { Touchable } from '@/ui/Touchable';

import { Floating } from './Floating';

const HEIGHT = 100;
const PICTURE = { width: 120, height: 80, margin: 3 };
/**
 * The width of a picture with the margins on both sides: 120 + 2 * 3 = 126.
 */
const STEP = PICTURE.width + 2 * PICTURE.margin;

type Props = {
  previews: CommandPreviewItem[];
  active: number;
  choose: (preview: CommandPreviewItem) => void;
};

/** What a command would send, to choose from. */
export function CommandPreviewList({ previews, active, choose }: Props) {
  const { messageboxBackground, borderColor } = useColors();
  const list = useRef<ScrollView>(null);

  // Runs when `active` changes, not when the previews do. With 3 active the strip goes to 2 * 126
  // = 252. A negative `active` means that none is chosen, and leaves the strip where the user has
  // scrolled it.
  useEffect(() => {
    // The one before stays in sight.
    if (active >= 0) list.current?.scrollTo({ x: (active - 1) * STEP, animated: false });
  }, [active]);

  return (
    <Floating height={HEIGHT}>
      <Strip
        ref={list}
        style={[styles.list, { backgroundColor: messageboxBackground, borderColor }]}
        contentContainerStyle={styles.content}
        testID="commandbox-container"
        {...scrollPersistTaps}
      >
        {previews.map((preview, index) => (
          <CommandPreview key={preview.id} preview={preview} isActive={index === active} choose={choose} />
        ))}
      </Strip>
    </Floating>
  );
}

type ItemProps = Pick<Props, 'choose'> & { preview: CommandPreviewItem; isActive: boolean };

/**
 * The border is there for each item and takes the background's colour while the item isn't active.
 * Were it added only for the active one, the items behind it would move with every choice.
 */
function CommandPreview({ preview, isActive, choose }: ItemProps) {
  const { actionTintColor, tintColor, messageboxBackground } = useColors();
  // True from the start, so that the indicator is there before the picture begins to load. Only
  // images read it: anything else shows an icon, which has nothing to wait for.
  const [isLoading, setLoading] = useState(true);
  return (
    <Touchable
      onPress={() => choose(preview)}
      tabIndex={-1}
      aria-current={isActive ? 'true' : undefined}
      style={[styles.item, { borderColor: isActive ? tintColor : messageboxBackground }]}
      testID={`command-preview-item${preview.id}`}
    >
      {preview.type === 'image' ? (
        <>
          <Image
            source={preview.value}
            contentFit="cover"
            accessibilityLabel=""
            draggable={false}
            onLoadStart={() => setLoading(true)}
            onLoad={() => setLoading(false)}
            style={styles.picture}
          />
          {isLoading && <LoadingIndicator absolute />}
        </>
      ) : (
        <CustomIcon name="attach" size={36} color={actionTintColor} />
      )}
    </Touchable>
  );
}

/**
 * The heights depend on each other: a picture of 80 with margins of 3 and borders of 2 makes 80 +
 * 6 + 4 = 90, the height of an item, and that has to fit into the 100 of the strip.
 */
const styles = StyleSheet.create({
  list: { borderTopWidth: StyleSheet.hairlineWidth },
  content: { alignItems: 'center', paddingHorizontal: 8 },
  item: {
    minWidth: 44,
    height: 90,
    borderWidth: 2,
    borderRadius: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { ...PICTURE, borderRadius: 4 },
});
