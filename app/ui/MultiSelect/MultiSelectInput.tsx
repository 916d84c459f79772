/*
 * Draws a closed choice as a field: a bordered box with the text or chips at the start and a
 * chevron or spinner at the end. It holds no state; `Select` and `MultiSelect` pass `onPress` to
 * open their sheet and give a placeholder while nothing is chosen. `InputText` draws one line in
 * the placeholder's or the value's colour.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';

import { CustomIcon } from '../CustomIcon';
import { LoadingIndicator } from '../LoadingIndicator';
import { sharedStyles } from '../sharedStyles';
import { Touchable, type TouchableProps } from '../Touchable';

/** What `Select` and `MultiSelect` hand on to the field that opens them. */
export type FieldProps = Pick<
  Props,
  'loading' | 'disabled' | 'hasError' | 'accessibilityLabel' | 'inputStyle' | 'onLongPress' | 'testID'
>;

/**
 * The box's style is set after the spread props, so callers adjust it through `inputStyle`, which
 * comes last and can override even the error border.
 */
type Props = Omit<TouchableProps, 'children' | 'style'> & {
  children?: ReactNode;
  /** Stands in place of the children. */
  placeholder?: string;
  /**
   * Swaps the chevron for a spinner and goes before `disabled`, which shows neither. It isn't
   * handed to `Touchable`, so it doesn't by itself stop a press.
   */
  loading?: boolean;
  hasError?: boolean;
  inputStyle?: StyleProp<ViewStyle>;
};

/** The field that opens a choice. */
export function MultiSelectInput({
  children,
  placeholder,
  loading = false,
  hasError = false,
  inputStyle,
  ...props
}: Props) {
  const { backgroundColor, separatorColor, dangerColor, auxiliaryText } = useColors();
  const borderColor = hasError ? dangerColor : separatorColor;
  return (
    <Touchable
      accessibilityRole="combobox"
      {...props}
      style={[styles.box, { backgroundColor, borderColor }, inputStyle]}
    >
      <View style={styles.content}>
        {placeholder ? <InputText isPlaceholder>{placeholder}</InputText> : children}
      </View>
      {loading ? (
        <LoadingIndicator style={styles.busy} />
      ) : props.disabled ? null : (
        <CustomIcon name="chevron-down" size={22} color={auxiliaryText} />
      )}
    </Touchable>
  );
}

export function InputText({ children, isPlaceholder }: { children: string; isPlaceholder?: boolean }) {
  const { titleText, auxiliaryText } = useColors();
  return (
    <Text
      numberOfLines={1}
      style={[sharedStyles.textRegular, styles.text, { color: isPlaceholder ? auxiliaryText : titleText }]}
    >
      {children}
    </Text>
  );
}

/**
 * `busy` replaces the spinner's own `flex: 1` and padding; at 22 wide, like the chevron, it keeps
 * the content's width the same when loading starts.
 */
const styles = StyleSheet.create({
  box: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    paddingStart: 14,
    paddingEnd: 16,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 4,
  },
  content: { flex: 1, paddingVertical: 8, paddingEnd: 8 },
  text: { fontSize: 16, lineHeight: 22 },
  busy: { width: 22 },
});
