/*
 * Draws a switch with a title and an explanation that follow its position, then the children and a
 * separator. It holds no state: a press goes up through onValueChange, and the words change once
 * the parent passes the new value down.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { useColors } from '@/theme';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';
import { Switch } from '@/ui/Switch';

type Label = [title: TextKey, explanation: TextKey];

type Props = {
  value: boolean;
  onValueChange: (value: boolean) => void;
  /**
   * Dims the row and is passed on to the switch. The children stand outside the row and keep their
   * full strength.
   */
  disabled?: boolean;
  /** What each position means. */
  off: Label;
  on: Label;
  testID: string;
  children?: ReactNode;
};

/** A switch that says what its position means. */
export function SwitchContainer({ value, onValueChange, disabled, off, on, testID, children }: Props) {
  const { titleText } = useColors();
  // The title also serves as the switch's accessibility label, so its visible text is hidden from
  // screen readers, which would otherwise read it twice.
  const [title, explanation] = value ? on : off;
  return (
    <>
      <View style={[styles.row, disabled && styles.disabled]}>
        <Switch
          value={value}
          onValueChange={onValueChange}
          disabled={disabled}
          accessibilityLabel={i18n.t(title)}
          testID={testID}
        />
        <View style={styles.label}>
          <Text aria-hidden style={[sharedStyles.textRegular, styles.title, { color: titleText }]}>
            {i18n.t(title)}
          </Text>
          <Text style={[sharedStyles.textRegular, styles.explanation, { color: titleText }]}>
            {i18n.t(explanation)}
          </Text>
        </View>
      </View>
      {children}
      <List.Separator />
    </>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 72, flexDirection: 'row', alignItems: 'center', gap: 15, paddingVertical: 12 },
  // As a list's rows are.
  disabled: { opacity: 0.3 },
  label: { flex: 1, gap: 2 },
  title: { fontSize: 16 },
  explanation: { fontSize: 12, lineHeight: 17 },
});
