import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';

import i18n, { type TextKey } from '@/i18n';
import { signalError } from '@/platform/haptics';
import { PASSCODE_LENGTH } from '@/sync/screenLock/constants';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { PasscodeFrame } from './PasscodeFrame';
import { useShake } from './useShake';
import { useTypedKeys } from './useTypedKeys';

const ROWS = ['123', '456', '789'];
const ROW_HEIGHT = 102;
/** With less, a finger would hit the wrong key. */
const LEAST_ROW_HEIGHT = 44;
const KEY_SIZE = 78;
/** What stands above the keys. */
const HEADING_HEIGHT = 214;

export type KeypadHandle = {
  clearPasscode(): void;
  /** Shows that these were not the digits, and takes new ones. */
  wrongPasscode(): void;
  /** Shakes all of it. */
  shake(): void;
};

type Props = {
  ref: Ref<KeypadHandle>;
  title: string;
  subtitle?: string;
  /** All digits are in. They stay, and no more are taken, until the holder clears them. */
  onEndProcess: (passcode: string) => void;
  /** Its key is there only with this. */
  onBiometryPress?: () => void;
};

export function PasscodeKeypad({ ref, title, subtitle, onEndProcess, onBiometryPress }: Props) {
  const { height } = useDimensions();
  const typed = useRef('');
  const [count, setCount] = useState(0);
  const [isWrong, setWrong] = useState(false);
  const whole = useShake();
  const dots = useShake();

  const change = (passcode: string) => {
    typed.current = passcode;
    setCount(passcode.length);
  };
  const press = (digit: string) => {
    const { current } = typed;
    // Faster than the screen, a finger or a keyboard may go on after the last digit.
    if (current.length === PASSCODE_LENGTH) return;
    // Said anew if the next ones are wrong too.
    setWrong(false);
    change(digit ? current + digit : current.slice(0, -1));
    if (typed.current.length === PASSCODE_LENGTH) onEndProcess(typed.current);
  };
  useTypedKeys(press);

  useImperativeHandle(ref, () => ({
    clearPasscode: () => change(''),
    wrongPasscode() {
      change('');
      setWrong(true);
      dots.shake();
      signalError();
    },
    shake: whole.shake,
  }));

  const rowHeight = Math.max(LEAST_ROW_HEIGHT, Math.min(ROW_HEIGHT, (height - HEADING_HEIGHT) / 4));
  const size = { width: KEY_SIZE, height: Math.min(KEY_SIZE, rowHeight) };
  const row = [styles.row, { height: rowHeight }];

  return (
    <Animated.View style={[styles.keypad, whole.style]} testID="passcode-keypad">
      <PasscodeFrame title={title} subtitle={isWrong ? i18n.t('Passcode_choose_error') : subtitle}>
        <Animated.View style={[styles.dots, dots.style]}>
          <Dots count={count} />
        </Animated.View>
        {ROWS.map((digits) => (
          <View key={digits} style={row}>
            {[...digits].map((digit) => (
              <Key key={digit} digit={digit} size={size} onPress={press} />
            ))}
          </View>
        ))}
        <View style={row}>
          {onBiometryPress ? (
            <Key
              icon="fingerprint"
              label="Local_authentication_biometry_title"
              size={size}
              onPress={onBiometryPress}
            />
          ) : (
            <View style={[styles.key, size]} />
          )}
          <Key digit="0" size={size} onPress={press} />
          <Key icon="backspace" label="Delete" size={size} onPress={press} />
        </View>
      </PasscodeFrame>
    </Animated.View>
  );
}

function Dots({ count }: { count: number }) {
  const { passcodeDotEmpty, passcodeDotFull } = useColors();
  return (
    <View accessible accessibilityLabel={`${count}/${PASSCODE_LENGTH}`} style={styles.row}>
      {Array.from({ length: PASSCODE_LENGTH }, (_, index) => (
        <View
          key={index}
          style={
            index < count
              ? [styles.full, { backgroundColor: passcodeDotFull }]
              : [styles.empty, { backgroundColor: passcodeDotEmpty }]
          }
        />
      ))}
    </View>
  );
}

type KeyProps = {
  size: { width: number; height: number };
  /** Given the key's digit; "" for one without. */
  onPress: (digit: string) => void;
} & (
  | { digit: string; icon?: undefined }
  | { digit?: undefined; icon: 'fingerprint' | 'backspace'; label: TextKey }
);

function Key({ size, onPress, ...key }: KeyProps) {
  const { passcodePrimary, passcodeButtonActive } = useColors();
  return (
    <Touchable
      onPress={() => onPress(key.digit ?? '')}
      accessibilityLabel={key.icon ? i18n.t(key.label) : key.digit}
      pressedStyle={{ backgroundColor: passcodeButtonActive }}
      style={[styles.key, size]}
      testID={`passcode-key-${key.icon ?? key.digit}`}
    >
      {key.icon ? (
        <CustomIcon name={key.icon} size={36} color={passcodePrimary} />
      ) : (
        <Text
          // Low rows have no room for more.
          maxFontSizeMultiplier={1.5}
          style={[sharedStyles.textRegular, styles.digit, { color: passcodePrimary }]}
        >
          {key.digit}
        </Text>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  keypad: { flex: 1 },
  // The digits keep their places in every language.
  row: { flexDirection: 'row', alignItems: 'center', direction: 'ltr' },
  dots: { height: 16, marginTop: 24, marginBottom: 40, justifyContent: 'center' },
  full: { width: 16, height: 16, borderRadius: 8, marginHorizontal: 8 },
  empty: { width: 12, height: 12, borderRadius: 6, marginHorizontal: 10 },
  key: { marginHorizontal: 12, borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
  digit: { fontSize: 28 },
});
