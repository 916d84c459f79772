import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { MESSAGE_TYPE_LOAD_NEXT_CHUNK, MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK } from '@/sync/messages';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

const TEXTS = new Map([
  [MESSAGE_TYPE_LOAD_NEXT_CHUNK, 'Load_Newer'],
  [MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK, 'Load_Older'],
] as const);

type Props = {
  /** What is missing here. */
  type: string;
  /** Fetches it; the row goes away by itself when it is stored. */
  load: () => Promise<void>;
  /** Begins by itself. Being drawn is no reason to: the list may draw it in passing, on its way to another place. */
  isWanted: boolean;
};

/** Stands where the stored history has a gap. */
export function LoadMoreButton({ type, load, isWanted }: Props) {
  const { auxiliaryText, titleText } = useColors();
  const [isLoading, setLoading] = useState(isWanted);
  const [wasWanted, setWasWanted] = useState(isWanted);
  if (isWanted !== wasWanted) {
    setWasWanted(isWanted);
    if (isWanted) setLoading(true);
  }
  const begin = useEffectEvent(load);

  useEffect(() => {
    if (!isLoading) return;
    let isShown = true;
    // Whatever went wrong is reported where it did; the row stays and can be pressed again.
    begin()
      .catch(() => {})
      .finally(() => isShown && setLoading(false));
    return () => {
      isShown = false;
    };
  }, [isLoading]);

  return (
    <Touchable
      disabled={isLoading}
      onPress={() => setLoading(true)}
      style={styles.row}
      testID={`room-view-${type}`}
    >
      {isLoading ? (
        <ActivityIndicator color={auxiliaryText} />
      ) : (
        <Text style={[sharedStyles.textMedium, styles.text, { color: titleText }]}>
          {i18n.t(TEXTS.get(type as never) ?? 'Load_More')}
        </Text>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { height: 56, alignItems: 'center', justifyContent: 'center' },
  text: { fontSize: 16 },
});
