import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { useDimensions } from '@/theme/dimensions';

import { CustomIcon } from './CustomIcon';
import { FadeInView, Overlay } from './overlay';
import { sharedStyles } from './sharedStyles';
import { Touchable } from './Touchable';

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
    <Overlay>
      <FadeInView opacity={0.8} style={styles.mask} />
      <View style={styles.centre}>
        <Box title={notice.title} infoView={notice.infoView}>
          <Touchable style={[styles.button, styles.confirm]} onPress={() => answer(onConfirm)}>
            <Text style={[sharedStyles.textRegular, styles.label, styles.confirmLabel]}>
              {notice.confirmLabel}
            </Text>
          </Touchable>
          {onCancel ? (
            <Touchable style={[styles.button, styles.cancel]} onPress={() => answer(onCancel)}>
              <Text style={[sharedStyles.textRegular, styles.label, styles.cancelLabel]}>
                {notice.cancelLabel}
              </Text>
            </Touchable>
          ) : null}
        </Box>
      </View>
    </Overlay>
  );
}

function Box({ title, infoView, children }: { title: string; infoView: ReactNode; children: ReactNode }) {
  const window = useDimensions();
  const size = {
    width: Math.min(window.width - 60, WIDEST),
    // A phone on its side has no 200 points to spare.
    maxHeight: Math.max(window.height - 200, Math.min(window.height - 40, 320)),
  };
  return (
    // Takes the keyboard's first focus, so that no link or button looks chosen.
    <View role="dialog" aria-label={title} tabIndex={0} style={[styles.box, size]}>
      <View style={styles.title}>
        <Text style={[sharedStyles.textRegular, styles.titleText]}>{title}</Text>
      </View>
      <Info>{infoView}</Info>
      {children}
    </View>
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
const WIDEST = 440;

const styles = StyleSheet.create({
  mask: { ...StyleSheet.absoluteFill, backgroundColor: '#000000' },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 20 },
  box: {
    backgroundColor: '#ffffff',
    borderRadius: 5,
    padding: 15,
    alignItems: 'center',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  title: { height: 50, justifyContent: 'flex-end', paddingBottom: 10 },
  titleText: { fontSize: 15, color: '#0d0e12' },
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
  button: {
    width: 190,
    height: 40,
    marginTop: 15,
    borderRadius: 3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { fontSize: 14 },
  confirm: { backgroundColor: '#08c15c' },
  confirmLabel: { color: '#ffffff' },
  cancel: { backgroundColor: '#ffffff' },
  cancelLabel: { color: '#a2a2a2' },
});
