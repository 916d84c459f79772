/*
 * Shows the emoji picker in a dialog whose size follows from the window and the layout. A choice
 * passes from the picker through the handler here to the caller, together with the id of the
 * message. The caller owns whether the dialog is open: this code only calls onClose.
 */
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import type { RowMessage } from '@/screens/message/MessageContext';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { Dialog } from '@/ui/Dialog';

import { EmojiPicker } from '../EmojiPicker';
import { getPickerSize } from './pickerSize';

type Props = {
  message: RowMessage;
  /** Takes the emoji's short name between colons. */
  onEmojiSelected: (emoji: string, messageId: string) => void;
  onClose: () => void;
};

/** Lets the user react to a message with any emoji, and closes with the choice. */
export function ReactionPicker({ message, onEmojiSelected, onClose }: Props) {
  const { backdropOpacity } = useColors();
  const window = useDimensions();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  return (
    <Dialog
      label={i18n.t('Add_Reaction')}
      onClose={onClose}
      backdropOpacity={backdropOpacity}
      style={[styles.frame, getPickerSize(window, isMasterDetail)]}
      testID="reaction-picker"
    >
      <EmojiPicker
        onEmojiSelected={(emoji, shortName) => {
          // Closes before the choice is reported. An emoji that comes without a short name is
          // passed on as it is.
          onClose();
          onEmojiSelected(shortName ?? emoji, message.id);
        }}
      />
    </Dialog>
  );
}

/**
 * Without the hidden overflow the picker's content would cover the rounded corners.
 */
const styles = StyleSheet.create({ frame: { borderRadius: 4, overflow: 'hidden' } });
