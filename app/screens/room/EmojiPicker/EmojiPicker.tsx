import { useCallback, useDeferredValue, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';

import { logError } from '@/lib/log';
import { useLatest } from '@/lib/useLatest';
import { findEmoji } from '@/screens/message/emoji';
import { store } from '@/store';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';

import { type Category, findCategories } from './categories';
import { EmojiCategory } from './EmojiCategory';
import { EmojiTabBar } from './EmojiTabBar';
import { countUse, type EmojiChoice, loadFrequentEmojis } from './frequentEmojis';

/**
 * Takes a general emoji's character and then its short name between colons; of the server's own emojis only the name
 * between colons.
 */
export type OnEmojiSelected = (emoji: string, shortName?: string) => void;

type Look = {
  tabEmojiStyle?: StyleProp<TextStyle>;
  /** Left free under the last emojis, for what lies on them. */
  endSpace?: number;
};

type Props = Look & { onEmojiSelected: OnEmojiSelected };

/** Fills its host. What is picked now moves up among the most used the next time it opens. */
export function EmojiPicker({ onEmojiSelected, ...look }: Props) {
  const { focusedBackground } = useColors();
  const [categories, setCategories] = useState<Category[]>();
  const [width, setWidth] = useState(0);

  useEffect(() => {
    let isOpen = true;
    const context = getContext();
    const show = (frequent: EmojiChoice[]) =>
      isOpen && setCategories(findCategories(frequent, store.getState().customEmojis));
    const load = context ? loadFrequentEmojis(context) : Promise.resolve([]);
    load.then(show, (error) => {
      logError(error);
      show([]);
    });
    return () => {
      isOpen = false;
    };
  }, []);

  const latestRef = useLatest(onEmojiSelected);
  const select = useCallback(
    (emoji: EmojiChoice) => {
      const context = getContext();
      if (context) countUse(context, emoji).catch(logError);
      const shortName = `:${emoji.content}:`;
      if (emoji.isCustom) latestRef.current(shortName);
      else latestRef.current(findEmoji(emoji.content) ?? shortName, shortName);
    },
    [latestRef],
  );

  return (
    <View
      style={[styles.picker, { backgroundColor: focusedBackground }]}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      testID="emoji-picker"
    >
      {categories && width > 0 ? (
        <Pages categories={categories} width={width} onSelect={select} {...look} />
      ) : null}
    </View>
  );
}

type PagesProps = Look & {
  categories: Category[];
  width: number;
  onSelect: (emoji: EmojiChoice) => void;
};

function Pages({ categories, width, onSelect, tabEmojiStyle, endSpace }: PagesProps) {
  const [active, setActive] = useState(0);
  // The page in sight comes first, those beside it when there is time.
  const settled = useDeferredValue<number | undefined>(active, undefined);
  const isDrawn = (page: number) =>
    page === active || (settled !== undefined && Math.abs(page - settled) <= 1);

  const pager = useRef<ScrollView>(null);
  const goToPage = useCallback(
    (page: number) => {
      setActive(page);
      pager.current?.scrollTo({ x: page * width, animated: false });
    },
    [width],
  );
  const keepPage = useEffectEvent((width: number) => {
    pager.current?.scrollTo({ x: active * width, animated: false });
  });
  useEffect(() => keepPage(width), [width]);

  const labels = useMemo(() => categories.map(({ label }) => label), [categories]);
  return (
    <>
      <EmojiTabBar tabs={labels} activeTab={active} goToPage={goToPage} tabEmojiStyle={tabEmojiStyle} />
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setActive(Math.round(nativeEvent.contentOffset.x / width))}
        keyboardShouldPersistTaps="always"
      >
        {categories.map(({ name, emojis }, page) => (
          <View key={name} style={[styles.page, { width }]}>
            {isDrawn(page) ? (
              <EmojiCategory emojis={emojis} width={width} endSpace={endSpace} onSelect={onSelect} />
            ) : null}
          </View>
        ))}
      </ScrollView>
    </>
  );
}

const styles = StyleSheet.create({
  // The pages run the same way in every language.
  picker: { flex: 1, direction: 'ltr' },
  // A browser wraps each page once more: it is to be as high as the picker there too, not as its emojis.
  page: { flexGrow: 1, flexShrink: 1 },
});
