/*
 * Lists the suggestions in rows of one height, four of them in sight at most, and scrolls the
 * active one into view. Since the focus never comes here, the active row is also announced by its
 * label. Scroll position and height are kept in refs: they are needed only when `active` changes,
 * and needn't render anything.
 */
import { useEffect, useRef } from 'react';
import { ScrollView } from 'react-native';

import { announce } from '@/platform/announce';
import { findEmoji } from '@/screens/message/emoji';
import { useColors } from '@/theme';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';

import { Floating } from './Floating';
import type { Suggestion } from './lookUp';
import { labelOf, ROW_HEIGHT, SuggestionRow } from './SuggestionRow';

const MAX_HEIGHT = 4 * ROW_HEIGHT;

type Props = { suggestions: Suggestion[]; active: number; choose: (suggestion: Suggestion) => void };

export function MentionsList({ suggestions, active, choose }: Props) {
  const { auxiliaryBackground } = useColors();
  const list = useRef<ScrollView>(null);
  const offset = useRef(0);
  // The full height until the first layout. After that it is the real one, which `Floating` may
  // have made lower.
  const height = useRef(MAX_HEIGHT);

  useEffect(() => {
    const top = Math.max(active, 0) * ROW_HEIGHT;
    // Moves no further than needed. With rows of 50 and a height of 200 at offset 0, row 4 has its
    // top at 200 and gives max(0, 200 + 50 - 200) = 50. Back at row 0, min(50, 0) gives 0. A row
    // in full view leaves the offset as it is.
    const shown = Math.min(Math.max(offset.current, top + ROW_HEIGHT - height.current), top);
    if (shown !== offset.current) list.current?.scrollTo({ y: shown, animated: false });
  }, [active]);

  // The focus stays in the field, where Enter takes this one instead of sending.
  const chosen = suggestions[active];
  // An emoji is named by the reader, in its listener's language.
  const emoji = chosen?.kind === 'emoji' && findEmoji(chosen.name);
  const label = emoji || (chosen && labelOf(chosen));
  // Depends on the label, not on the list: new results that leave the same label active aren't
  // announced again.
  useEffect(() => {
    if (label) announce(label);
  }, [label]);

  return (
    <Floating height={Math.min(suggestions.length * ROW_HEIGHT, MAX_HEIGHT)}>
      <ScrollView
        ref={list}
        role="menu"
        onLayout={({ nativeEvent }) => (height.current = nativeEvent.layout.height)}
        onScroll={({ nativeEvent }) => (offset.current = nativeEvent.contentOffset.y)}
        scrollEventThrottle={16}
        style={{ backgroundColor: auxiliaryBackground }}
        testID="messagebox-container"
        {...scrollPersistTaps}
      >
        {suggestions.map((suggestion, index) => (
          <SuggestionRow
            key={suggestion.key}
            suggestion={suggestion}
            isActive={index === active}
            choose={choose}
          />
        ))}
      </ScrollView>
    </Floating>
  );
}
