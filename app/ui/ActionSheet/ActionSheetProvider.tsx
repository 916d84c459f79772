import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { ActionSheet } from './ActionSheet';
import type { ActionSheetContextValue, ActionSheetRecord } from './types';

const ActionSheetContext = createContext<ActionSheetContextValue>({
  showActionSheet() {},
  hideActionSheet() {},
});

export const useActionSheet = () => useContext(ActionSheetContext);

/** Holds the one action sheet of the app, above all screens. */
export function ActionSheetProvider({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState<{ sheet: ActionSheetRecord; isClosing: boolean }>();

  const hideActionSheet = useCallback(() => setShown((last) => last && { ...last, isClosing: true }), []);
  // Unless it has been opened anew while the last one was still on its way out.
  const remove = useCallback(() => setShown((last) => (last?.isClosing ? undefined : last)), []);
  const actions = useMemo(
    () => ({
      showActionSheet: (sheet: ActionSheetRecord) => setShown({ sheet, isClosing: false }),
      hideActionSheet,
    }),
    [hideActionSheet],
  );

  return (
    <ActionSheetContext value={actions}>
      <View style={styles.content} aria-hidden={shown !== undefined && !shown.isClosing}>
        {children}
      </View>
      {shown ? <ActionSheet {...shown} onClose={hideActionSheet} onClosed={remove} /> : null}
    </ActionSheetContext>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
