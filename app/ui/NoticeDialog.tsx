import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { CustomIcon } from './CustomIcon';
import { NoticeButton, NoticeFrame } from './NoticeFrame';

type Answer = (() => void) | null;

export type NoticeDialogHandle = {
  /** While the dialog is open, only the body and the two callbacks are replaced. */
  show(
    title: string,
    infoView: ReactNode,
    confirmLabel: string,
    cancelLabel: string,
    onConfirm?: Answer,
    onCancel?: Answer,
  ): void;
};

type Notice = {
  title: string;
  infoView: ReactNode;
  confirmLabel: string;
  cancelLabel: string;
  onConfirm?: Answer;
  onCancel?: Answer;
};

/** A notice with a body of the caller's. A screen places one and calls `show` on it. Its colours are its own. */
export function NoticeDialog({ ref }: { ref?: Ref<NoticeDialogHandle> }) {
  const [notice, setNotice] = useState<Notice>();
  // Ahead of the drawing: a second press on a button must reach no callback.
  const isOpen = useRef(false);

  useImperativeHandle(ref, () => ({
    show(title, infoView, confirmLabel, cancelLabel, onConfirm, onCancel) {
      const isReplacing = isOpen.current;
      isOpen.current = true;
      setNotice((shown) => ({
        ...(isReplacing && shown ? shown : { title, confirmLabel, cancelLabel }),
        infoView,
        onConfirm,
        onCancel,
      }));
    },
  }));

  const answer = (callback?: Answer) => {
    if (!isOpen.current) return;
    isOpen.current = false;
    setNotice(undefined);
    callback?.();
  };

  if (!notice) return null;
  const { onConfirm, onCancel } = notice;
  return (
    <NoticeFrame title={notice.title}>
      <Info>{notice.infoView}</Info>
      <NoticeButton title={notice.confirmLabel} onPress={() => answer(onConfirm)} />
      {onCancel ? <NoticeButton title={notice.cancelLabel} isQuiet onPress={() => answer(onCancel)} /> : null}
    </NoticeFrame>
  );
}

/** Says by itself when there is more below. */
function Info({ children }: { children: ReactNode }) {
  const [place, setPlace] = useState({ height: 0, content: 0, offset: 0 });
  const change = (part: Partial<typeof place>) => setPlace((last) => ({ ...last, ...part }));
  const hasMore = place.height > 0 && place.content - place.height - place.offset > NEARLY_ALL;
  return (
    <View style={styles.info}>
      <ScrollView
        contentContainerStyle={styles.infoContent}
        onLayout={({ nativeEvent }) => change({ height: nativeEvent.layout.height })}
        onContentSizeChange={(_, content) => change({ content })}
        onScroll={({ nativeEvent }) => change({ offset: nativeEvent.contentOffset.y })}
        scrollEventThrottle={50}
      >
        {children}
      </ScrollView>
      {hasMore && (
        <View style={styles.more} testID="notice-more">
          <CustomIcon name="chevron-down" size={20} color="#2f343d" />
        </View>
      )}
    </View>
  );
}

/** What is hidden then is the space below the last line. */
const NEARLY_ALL = 8;

const styles = StyleSheet.create({
  info: { flexShrink: 1, alignSelf: 'stretch', overflow: 'hidden' },
  // The text fades out below it.
  more: {
    position: 'absolute',
    bottom: 0,
    start: 0,
    end: 0,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff',
    boxShadow: '0 0 12px 12px #ffffff',
    pointerEvents: 'none',
  },
  infoContent: { alignItems: 'center' },
});
