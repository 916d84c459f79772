/*
 * Draws a search field in a themed strip, with an optional cancel button beside it. The visible
 * placeholder is a text of its own beneath the input, so that it can wrap and make the box grow,
 * while the input is laid over the whole box. Each change first records whether the field is
 * empty, which shows or hides that text, and then goes on to the caller.
 */
import { type Ref, useState } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { useColors } from '@/theme';

import { CustomIcon } from './CustomIcon';
import { sharedStyles } from './sharedStyles';
import { ThemedTextInput, type ThemedTextInputProps } from './ThemedTextInput';
import { Touchable } from './Touchable';

/**
 * The style can't be set from outside, since field and placeholder have to line up. The ref comes
 * in as inputRef, and the change handler is required here.
 */
type Props = Omit<ThemedTextInputProps, 'ref' | 'style' | 'onChangeText'> & {
  onChangeText: (text: string) => void;
  /**
   * The button depends on this alone; an onCancelPress without it shows nothing.
   */
  hasCancel?: boolean;
  onCancelPress?: () => void;
  inputRef?: Ref<TextInput>;
};

/** The search strip above a list. */
export function SearchBox({
  hasCancel = false,
  onCancelPress,
  inputRef,
  onChangeText,
  placeholder = '请输入名称或Halvora号进行搜索',
  ...props
}: Props) {
  const colors = useColors();
  // Assumes that the field opens empty, and from then on follows what the field reports.
  const [isEmpty, setEmpty] = useState(true);
  const backgroundColor = device.isIOS ? colors.headerBackground : colors.headerSecondaryBackground;
  return (
    <View style={[styles.strip, { backgroundColor }]}>
      <View style={[styles.box, { backgroundColor: colors.searchboxBackground }]}>
        <Text
          aria-hidden
          style={[
            sharedStyles.textRegular,
            styles.placeholder,
            // Where the system sets the colours, one that is transparent shows all the same.
            { color: colors.auxiliaryText, opacity: isEmpty ? 1 : 0 },
          ]}
        >
          {placeholder}
        </Text>
        <ThemedTextInput
          ref={inputRef}
          style={[sharedStyles.textRegular, styles.input]}
          autoCapitalize="none"
          autoCorrect={false}
          submitBehavior="blurAndSubmit"
          clearButtonMode="while-editing"
          // A field's own can't wrap, and large text would be cut off. It is still read out.
          placeholder={placeholder}
          placeholderTextColor="transparent"
          returnKeyType="search"
          underlineColorAndroid="transparent"
          onChangeText={(text) => {
            // Only "" brings the placeholder back; a single space already hides it.
            setEmpty(!text);
            onChangeText(text);
          }}
          {...props}
        />
        <View style={styles.icon}>
          <CustomIcon name="search" size={14} color={colors.auxiliaryText} />
        </View>
      </View>
      {hasCancel ? (
        <Touchable onPress={onCancelPress} style={styles.cancel}>
          <Text style={[sharedStyles.textRegular, styles.cancelText, { color: colors.headerTintColor }]}>
            {i18n.t('Cancel')}
          </Text>
        </Touchable>
      ) : null}
    </View>
  );
}

/**
 * The input lies outside the flow, so the placeholder sets the height of the box, never less than
 * 36. Both share the font size of 14 and the side paddings of 32 and 10, so that typed text starts
 * where the placeholder did. The icon starts at 10 and is 14 wide, so it ends at 24, clear of the
 * text at 32.
 */
const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'center' },
  box: {
    flex: 1,
    minHeight: 36,
    justifyContent: 'center',
    borderRadius: 10,
    marginHorizontal: 16,
    marginVertical: 10,
  },
  icon: {
    position: 'absolute',
    start: 10,
    top: 0,
    bottom: 0,
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  // As large as the box: a tap anywhere in it reaches the field, and the focus ring goes round it.
  input: {
    ...StyleSheet.absoluteFill,
    fontSize: 14,
    borderRadius: 10,
    paddingStart: 32,
    paddingEnd: 10,
    paddingVertical: 0,
  },
  placeholder: { fontSize: 14, paddingStart: 32, paddingEnd: 10, paddingVertical: 6 },
  cancel: { height: 44, justifyContent: 'center', marginEnd: 15 },
  cancelText: { fontSize: 17 },
});
