import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

import { type EmojiChoice, EmojiGlyph } from '../EmojiPicker';
import { countQuickReactions } from './quickEmojis';

export const HEADER_HEIGHT = 36;

type Props = {
  emojis: EmojiChoice[];
  /** Without a name the user wants to choose among all emojis. */
  onReaction: (shortName?: string) => void;
};

/** The emojis one reaches for, above what else can be done with a message. */
export function QuickReactions({ emojis, onReaction }: Props) {
  const { auxiliaryBackground, bodyText } = useColors();
  const window = useDimensions();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  const button = [styles.button, { backgroundColor: auxiliaryBackground }];
  return (
    <View style={styles.row}>
      {emojis.slice(0, countQuickReactions(window, isMasterDetail)).map((emoji, index) => (
        <Touchable
          // One that is both much used and a usual one stands here twice.
          key={index}
          onPress={() => onReaction(`:${emoji.content}:`)}
          hitSlop={4}
          style={button}
          testID={`message-actions-emoji-${emoji.content}`}
        >
          <EmojiGlyph emoji={emoji} fontSize={20} size={20} />
        </Touchable>
      ))}
      <Touchable
        onPress={() => onReaction()}
        hitSlop={4}
        accessibilityLabel={i18n.t('Add_Reaction')}
        style={button}
        testID="add-reaction"
      >
        <CustomIcon name="reaction-add" size={24} color={bodyText} />
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  // Closer to the handle than to the options.
  row: { flexDirection: 'row', height: HEADER_HEIGHT, paddingHorizontal: 8, top: -8 },
  button: {
    width: 36,
    height: 36,
    marginHorizontal: 8,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
