/*
 * Draws the consent box with its sentence, and the links inside that sentence. The tick's state
 * belongs to the screen that renders it, which also has to hold back its own actions and show
 * `AGREEMENT_MISSING` while the box is empty; nothing is blocked here.
 */
import type { ReactNode } from 'react';
import { type ColorValue, Image, StyleSheet, Text, View } from 'react-native';

import { openLink } from '@/navigation/openLink';
import { LEGAL_PAGES } from '@/platform/buildSettings';
import { checkBoxImage } from '@/screens/shared/checkBoxImage';
import { growWithText } from '@/ui/growWithText';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  isChecked: boolean;
  /**
   * Receives the state wanted next. Unless the caller stores it and passes it back as `isChecked`,
   * the tick doesn't move.
   */
  onChange: (isChecked: boolean) => void;
  /** The sentence agreed to, with its `LegalLink`s. */
  children: ReactNode;
  color: ColorValue;
};

export const AGREEMENT_MISSING = '请先阅读并同意我们的《用户协议》及《隐私政策》';

/** The box to tick before an account is opened or used. */
export function Agreement({ isChecked, onChange, children, color }: Props) {
  return (
    <View style={styles.row}>
      <Touchable
        choice={{ role: 'checkbox', checked: isChecked }}
        accessibilityLabel="我已阅读并同意《用户协议》和《隐私政策》"
        onPress={() => onChange(!isChecked)}
        style={styles.checkbox}
        testID="login-view-agreement"
      >
        <Image source={checkBoxImage(isChecked)} style={styles.tick} fadeDuration={0} />
      </Touchable>
      <Text style={[sharedStyles.textBold, styles.text, { color }]}>{children}</Text>
    </View>
  );
}

/**
 * `page` is a key of `LEGAL_PAGES`, so a link to a page without an address doesn't compile.
 */
type LinkProps = { page: keyof typeof LEGAL_PAGES; color: ColorValue; children: string };

export const LegalLink = ({ page, color, children }: LinkProps) => (
  <Text accessibilityRole="link" onPress={() => openLink(LEGAL_PAGES[page])} style={{ color }}>
    {children}
  </Text>
);

/** High enough for a finger, whatever the size of the text. */
const LINE = 44;

/**
 * A tick of 17 centred in a box of 44 leaves 13.5 empty on either side; the negative margins take
 * that space back from the layout without making the box smaller to touch.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  // The tick is small, the finger isn't.
  checkbox: { width: 44, height: LINE, marginStart: -14, alignItems: 'center', justifyContent: 'center' },
  tick: { width: 17, height: 17 },
  text: { flexShrink: 1, fontSize: 12, lineHeight: LINE / growWithText(1), marginStart: -8 },
});
