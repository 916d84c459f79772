import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type GestureResponderEvent, Platform, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';

import i18n, { type TextKey } from '@/i18n';
import { signalError } from '@/platform/haptics';
import { PASSCODE_LENGTH } from '@/sync/screenLock/constants';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { dropClicks } from './dropClicks';
import { PasscodeFrame } from './PasscodeFrame';
import { useShake } from './useShake';
import { useTypedKeys } from './useTypedKeys';

const ROWS = ['123', '456', '789'];
/** What the keys type, by row and column. */
const KEYS = [...ROWS, [undefined, '0', '']];
const ROW_HEIGHT = 102;
/** With less, a finger would hit the wrong key. */
const LEAST_ROW_HEIGHT = 44;
const KEY_SIZE = 78;
const KEY_MARGIN = 12;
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
  const keys = useRef<View>(null);
  /** All digits are in, the last of them by a finger that is still there. */
  const isHeld = useRef(false);
  const [count, setCount] = useState(0);
  const [isWrong, setWrong] = useState(false);
  const whole = useShake();
  const dots = useShake();

  const change = (passcode: string) => {
    typed.current = passcode;
    setCount(passcode.length);
  };
  const press = (digit: string, isTouch = false) => {
    const { current } = typed;
    // Faster than the screen, a finger or a keyboard may go on after the last digit.
    if (current.length === PASSCODE_LENGTH) return;
    // Said anew if the next ones are wrong too.
    setWrong(false);
    change(digit ? current + digit : current.slice(0, -1));
    if (typed.current.length < PASSCODE_LENGTH) return;
    if (isTouch) isHeld.current = true;
    else onEndProcess(typed.current);
  };
  /** Two thumbs overlap: each counts as it lands. */
  const touch = (digit: string, { nativeEvent }: GestureResponderEvent) => {
    const { pageX, pageY, touches } = nativeEvent;
    if (Platform.OS !== 'android' || touches.length === 1) return press(digit, true);
    // Android tells the key under the first finger of all the others.
    keys.current?.measure((_x, _y, _width, _height, left, top) => {
      const column = Math.floor((pageX - left) / (KEY_SIZE + 2 * KEY_MARGIN));
      const key = KEYS[Math.floor((pageY - top) / rowHeight)]?.[column];
      if (key !== undefined) press(key, true);
    });
  };
  /** Handed on before, the digits would open what lies beneath to a finger that is still there. */
  const lift = ({ nativeEvent }: GestureResponderEvent) => {
    if (!isHeld.current || nativeEvent.touches.length) return;
    isHeld.current = false;
    onEndProcess(typed.current);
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

  const room = (height - HEADING_HEIGHT) / 4;
  const rowHeight = Math.max(LEAST_ROW_HEIGHT, Math.min(ROW_HEIGHT, room));
  const size = { width: KEY_SIZE, height: Math.min(KEY_SIZE, rowHeight) };
  const row = [styles.row, { height: rowHeight }];
  // In a lower window the keys are scrolled, which begins as a touch too.
  const isWhole = room >= LEAST_ROW_HEIGHT;
  const typing = { size, onPress: press, onTouch: isWhole ? touch : undefined };

  return (
    <Animated.View
      onTouchEnd={lift}
      onTouchCancel={lift}
      style={[styles.keypad, whole.style]}
      testID="passcode-keypad"
    >
      <PasscodeFrame title={title} subtitle={isWrong ? i18n.t('Passcode_choose_error') : subtitle}>
        <Animated.View style={[styles.dots, dots.style]}>
          <Dots count={count} />
        </Animated.View>
        <View key={`${isWhole}`} ref={keys}>
          {ROWS.map((digits) => (
            <View key={digits} style={row}>
              {[...digits].map((digit) => (
                <Key key={digit} digit={digit} {...typing} />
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
            <Key digit="0" {...typing} />
            <Key icon="backspace" label="Delete" {...typing} />
          </View>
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
  /** Hears of a finger as it lands. `onPress` then hears only of presses without one. */
  onTouch?: (digit: string, event: GestureResponderEvent) => void;
} & (
  | { digit: string; icon?: undefined }
  | { digit?: undefined; icon: 'fingerprint' | 'backspace'; label: TextKey }
);

function Key({ size, onPress, onTouch, ...key }: KeyProps) {
  const { passcodePrimary, passcodeButtonActive } = useColors();
  const digit = key.digit ?? '';
  return (
    <Touchable
      ref={onTouch && dropClicks}
      onPress={(event) => (onTouch && event?.nativeEvent.touches) || onPress(digit)}
      onTouchStart={onTouch && ((event) => onTouch(digit, event))}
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
  key: { marginHorizontal: KEY_MARGIN, borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
  digit: { fontSize: 28 },
});
