import { useEffect, useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import type { RowMessage } from '@/screens/message/MessageContext';
import { useDimensions } from '@/theme/dimensions';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { FadeInView, Overlay } from '@/ui/overlay';

import { EmojiPicker } from '../EmojiPicker';
import { getPickerSize } from './pickerSize';

type Props = {
  message: RowMessage;
  /** Takes the emoji's short name between colons. */
  onEmojiSelected: (emoji: string, messageId: string) => void;
  onClose: () => void;
};

/** Lets the user react to a message with any emoji. */
export function ReactionPicker({ message, onEmojiSelected, onClose }: Props) {
  const { backdropColor, backdropOpacity, borderColor } = useColors();
  const window = useDimensions();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  const frame = useRef<View>(null);
  useEffect(() => {
    // After the overlay has noted where the focus was, to give it back.
    const next = requestAnimationFrame(() => frame.current?.focus());
    return () => cancelAnimationFrame(next);
  }, []);

  return (
    <Overlay onBack={onClose}>
      <FadeInView style={styles.layer}>
        <Pressable
          onPress={onClose}
          tabIndex={-1}
          accessibilityLabel={i18n.t('Close')}
          style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor, opacity: backdropOpacity }]}
          testID="reaction-picker-backdrop"
        />
        <View
          ref={frame}
          role="dialog"
          aria-label={i18n.t('Add_Reaction')}
          tabIndex={-1}
          style={[styles.frame, getPickerSize(window, isMasterDetail), { borderColor }]}
          testID="reaction-picker"
        >
          <EmojiPicker
            onEmojiSelected={(emoji, shortName) => onEmojiSelected(shortName ?? emoji, message.id)}
          />
        </View>
      </FadeInView>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  frame: {
    borderRadius: 4,
    borderWidth: StyleSheet.hairlineWidth,
    overflow: 'hidden',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
