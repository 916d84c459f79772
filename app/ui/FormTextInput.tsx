import { memo, type ReactNode, type Ref, useRef, useState } from 'react';
import {
  Platform,
  type StyleProp,
  StyleSheet,
  Text,
  type TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';

import i18n, { speaksChinese, type TextKey } from '@/i18n';
import { useColors } from '@/theme';

import { CustomIcon, type GlyphName } from './CustomIcon';
import { growWithText } from './growWithText';
import { LoadingIndicator } from './LoadingIndicator';
import { sharedStyles } from './sharedStyles';
import { ThemedTextInput, type ThemedTextInputProps } from './ThemedTextInput';
import { Touchable } from './Touchable';

export type FormTextInputProps = Omit<ThemedTextInputProps, 'ref' | 'style' | 'onFocus'> & {
  label?: string;
  /** A server's answer: `error` marks the field, `reason` is shown under it. */
  error?: { error?: unknown; reason?: string };
  loading?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  inputRef?: Ref<TextInput>;
  iconLeft?: GlyphName;
  iconRight?: GlyphName;
  onIconRightPress?: () => void;
  /** Drawn over the field after the icons. */
  left?: ReactNode;
};

const IS_BROWSER = Platform.OS === 'web';

/** Marks a secret that is no login. A browser takes no notice of "off": it fills in the login, and saves the secret as that. */
const OTHER_SECRET = IS_BROWSER ? 'one-time-code' : 'off';

/** A number pad on iOS has no return key. The bar that stands in for it would name it in English. */
const RETURN_KEYS: Partial<Record<string, TextKey>> = {
  done: 'Done',
  next: 'Next',
  search: 'Search',
  send: 'Send',
};

/** A labelled text field of a form. What may be filled in, a login above all, names itself by `autoComplete`. */
export const FormTextInput = memo(function FormTextInput({
  label,
  error,
  loading,
  secureTextEntry,
  containerStyle,
  inputStyle,
  inputRef,
  testID,
  iconLeft,
  iconRight,
  onIconRightPress,
  placeholder,
  left,
  autoComplete,
  onChangeText,
  ...props
}: FormTextInputProps) {
  const colors = useColors();
  const wasInUse = useRef(false);
  const [showPassword, setShowPassword] = useState(false);
  const hasError = Boolean(error?.error);
  const returnKey = RETURN_KEYS[props.returnKeyType ?? ''];

  let trailing: ReactNode = null;
  if (loading) {
    trailing = <LoadingIndicator color={colors.bodyText} style={styles.trailing} />;
  } else if (secureTextEntry) {
    trailing = (
      <Touchable
        accessibilityRole="switch"
        accessibilityState={{ checked: showPassword }}
        accessibilityLabel={i18n.t('Show_password')}
        onPress={() => setShowPassword(!showPassword)}
        style={styles.trailing}
        testID={testID && `${testID}-icon-right`}
      >
        <CustomIcon
          name={showPassword ? 'unread-on-top' : 'unread-on-top-disabled'}
          size={ICON_SIZE}
          color={colors.auxiliaryText}
        />
      </Touchable>
    );
  } else if (iconRight) {
    const icon = <CustomIcon name={iconRight} size={ICON_SIZE} color={colors.bodyText} />;
    trailing = onIconRightPress ? (
      <Touchable onPress={onIconRightPress} style={styles.trailing}>
        {icon}
      </Touchable>
    ) : (
      <View style={[styles.trailing, styles.sign]}>{icon}</View>
    );
  }

  // What comes into a field that nobody has turned to is a browser's guess.
  const change = (text: string) => {
    if (!IS_BROWSER || autoComplete || wasInUse.current) onChangeText?.(text);
  };

  return (
    <View style={[styles.container, containerStyle]}>
      <View style={styles.row}>
        {label ? (
          <View style={[styles.labelBox, !speaksChinese() && styles.wideLabelBox]}>
            <Text
              style={[
                sharedStyles.textSemibold,
                styles.text,
                { color: hasError ? colors.dangerColor : colors.titleText },
              ]}
            >
              {label}
            </Text>
          </View>
        ) : null}
        <View style={styles.field}>
          <ThemedTextInput
            ref={inputRef}
            style={[
              sharedStyles.textRegular,
              styles.text,
              styles.input,
              iconLeft ? styles.besideIconLeft : null,
              trailing ? styles.besideTrailing : null,
              {
                backgroundColor: colors.backgroundColor,
                borderColor: hasError ? colors.dangerColor : colors.separatorColor,
                color: hasError ? colors.dangerColor : colors.titleText,
              },
              props.editable === false && sharedStyles.opacity5,
              inputStyle,
            ]}
            autoCorrect={false}
            autoCapitalize="none"
            underlineColorAndroid="transparent"
            secureTextEntry={secureTextEntry && !showPassword}
            autoComplete={autoComplete ?? (secureTextEntry ? OTHER_SECRET : undefined)}
            inputAccessoryViewButtonLabel={returnKey && i18n.t(returnKey)}
            onChangeText={change}
            onFocus={() => {
              wasInUse.current = true;
            }}
            testID={testID}
            placeholder={placeholder}
            accessibilityLabel={placeholder ?? label}
            {...props}
          />
          {iconLeft ? (
            <View style={styles.iconLeft}>
              <CustomIcon
                name={iconLeft}
                size={ICON_SIZE}
                color={colors.bodyText}
                testID={testID && `${testID}-icon-left`}
              />
            </View>
          ) : null}
          {trailing}
          {left}
        </View>
      </View>
      {error?.reason ? (
        <Text
          accessibilityRole="alert"
          style={[
            sharedStyles.textRegular,
            sharedStyles.textAlignCenter,
            styles.reason,
            { color: colors.dangerColor },
          ]}
        >
          {error.reason}
        </Text>
      ) : null}
    </View>
  );
});

const HEIGHT = 40;
const ICON_SIZE = 20;

const styles = StyleSheet.create({
  container: { marginTop: 10 },
  row: { minHeight: HEIGHT, flexDirection: 'row', alignItems: 'center' },
  labelBox: { width: growWithText(80), maxWidth: '45%', paddingEnd: 10 },
  // Room for a long word of a language written in letters.
  wideLabelBox: { width: growWithText(126), paddingEnd: 6 },
  field: { flex: 1 },
  text: { fontSize: 14 },
  input: {
    width: '100%',
    height: HEIGHT,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 2,
  },
  besideIconLeft: { paddingStart: 30 },
  besideTrailing: { paddingEnd: 44 },
  iconLeft: {
    position: 'absolute',
    top: 0,
    height: HEIGHT,
    start: 5,
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  // The glyph stands 15 from the edge; the area around it is as wide as a finger.
  trailing: {
    position: 'absolute',
    top: 0,
    end: 0,
    width: 50,
    height: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // A press on it is one on the field.
  sign: { pointerEvents: 'none' },
  reason: { fontSize: 14, paddingTop: 5 },
});
