import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useIsOffline } from '@/screens/shared/useIsOffline';
import { useColors } from '@/theme';
import { LoadingIndicator } from '@/ui/LoadingIndicator';

/** What comes sooner is there before anybody has read on. */
const SHOWN_AFTER = 500;

/**
 * Over the stored messages while the server is asked for what they lack: of a room that wasn't open each last message is
 * stored alone, and they would pass for one unbroken talk.
 */
export function HistoryOnItsWay() {
  const { backgroundColor, separatorColor } = useColors();
  const isOffline = useIsOffline();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SHOWN_AFTER);
    return () => clearTimeout(timer);
  }, []);
  if (!isSlow || isOffline) return null;
  return (
    <View style={styles.place}>
      <View style={[styles.disc, { backgroundColor, borderColor: separatorColor }]}>
        <LoadingIndicator style={null} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', top: 12, start: 0, end: 0, alignItems: 'center', pointerEvents: 'none' },
  disc: {
    width: 40,
    height: 40,
    borderRadius: 20,
    borderWidth: StyleSheet.hairlineWidth,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
