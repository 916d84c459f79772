import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';

import { useInert } from '../useInert';
import { ActionSheet } from './ActionSheet';
import type { ActionSheetContextValue, ActionSheetRecord } from './types';

type Provided = ActionSheetContextValue & {
  /** Closes this one, not what has been opened since. */
  withdraw(sheet?: ActionSheetRecord): void;
};

const ActionSheetContext = createContext<Provided>({
  showActionSheet() {},
  hideActionSheet() {},
  withdraw() {},
});

/** What a sheet offers belongs to the screen that opens it, and goes with it. */
export function useActionSheet(): ActionSheetContextValue {
  const { showActionSheet: show, hideActionSheet, withdraw } = useContext(ActionSheetContext);
  const isThere = useRef(true);
  const own = useRef<ActionSheetRecord>(undefined);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
      withdraw(own.current);
    };
  }, [withdraw]);

  const showActionSheet = useCallback(
    (sheet: ActionSheetRecord) => {
      if (!isThere.current) return;
      own.current = sheet;
      show(sheet);
    },
    [show],
  );
  return { showActionSheet, hideActionSheet };
}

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
      withdraw: (sheet?: ActionSheetRecord) =>
        setShown((last) => (last && last.sheet === sheet ? { ...last, isClosing: true } : last)),
    }),
    [hideActionSheet],
  );

  const content = useRef<View>(null);
  const isCovered = shown !== undefined && !shown.isClosing;
  useInert(content, isCovered);

  return (
    <ActionSheetContext value={actions}>
      <View ref={content} style={styles.content} aria-hidden={isCovered}>
        {children}
      </View>
      {shown ? <ActionSheet {...shown} onClose={hideActionSheet} onClosed={remove} /> : null}
    </ActionSheetContext>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
