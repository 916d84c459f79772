import { type ReactElement, useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { NavigationService } from '@/navigation/NavigationService';
import { useEscape } from '@/navigation/useEscape';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

/** The sheet reaches none of the window's edges. */
const NO_INSETS = { top: 0, right: 0, bottom: 0, left: 0 };

/** A double press opens a sheet with its first half; the second must not close it. */
const DOUBLE_PRESS = 400;

const { navigationRef } = NavigationService;

/** Of the screen in front, which is one in the sheet. */
function useTitle() {
  const [title, setTitle] = useState<string>();
  useEffect(() => {
    const read = () => setTitle((navigationRef.getCurrentOptions() as { title?: string } | undefined)?.title);
    // The navigators between here and the screen make themselves known only after this.
    const timer = setTimeout(read);
    const stop = navigationRef.addListener('options', read);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, []);
  return title;
}

type Props = { navigation: { pop(): void }; children: ReactElement };

/** A sheet in the middle of the window. Whatever lies beside it closes it, with all the screens inside. */
export function ModalContainer({ navigation, children }: Props) {
  const { backdropColor, separatorColor } = useColors();
  const title = useTitle();
  const close = () => navigation.pop();
  useEscape(close);
  const [openedAt] = useState(Date.now);
  const closeFromBeside = () => {
    if (Date.now() - openedAt > DOUBLE_PRESS) close();
  };

  return (
    <View style={[styles.backdrop, { backgroundColor: `${backdropColor}70` }]}>
      <Pressable
        style={StyleSheet.absoluteFill}
        onPress={closeFromBeside}
        tabIndex={-1}
        testID="modal-backdrop"
      />
      <View
        style={[sharedStyles.modalFormSheet, styles.edge, { borderColor: separatorColor }]}
        aria-modal
        role="dialog"
        aria-label={title}
        testID="modal-sheet"
      >
        <SafeAreaInsetsContext value={NO_INSETS}>{children}</SafeAreaInsetsContext>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  // In a dark theme the sheet is as dark as what lies behind it.
  edge: { borderWidth: StyleSheet.hairlineWidth },
});
