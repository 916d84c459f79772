import type { ReactNode } from 'react';
import {
  type ColorValue,
  KeyboardAvoidingView,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  View,
} from 'react-native';

import { device } from '@/platform/device';
import { useColors } from '@/theme';

import { scrollPersistTaps } from './scrollPersistTaps';
import { sharedStyles } from './sharedStyles';
import { ThemedSafeAreaView } from './ThemedSafeAreaView';
import { ThemedStatusBar } from './ThemedStatusBar';

type Props = ScrollViewProps & {
  children: ReactNode;
  /** The theme's plain background when left out. */
  backgroundColor?: ColorValue;
};

/** The scrolling frame of a form screen; its content moves out of the keyboard's way. */
export function FormScreenContainer({ testID, backgroundColor: given, children, ...props }: Props) {
  const colors = useColors();
  const backgroundColor = given ?? colors.backgroundColor;
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={128}
      style={[sharedStyles.container, { backgroundColor }]}
    >
      <ThemedStatusBar />
      <ScrollView
        style={sharedStyles.container}
        contentContainerStyle={[sharedStyles.containerScrollView, styles.content]}
        {...scrollPersistTaps}
        {...props}
      >
        <ThemedSafeAreaView testID={testID} style={{ backgroundColor }}>
          {children}
        </ThemedSafeAreaView>
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

/** The one child of a `FormScreenContainer`: full width on phones, a centred column on tablets. */
export function FormContainerInner({ children }: { children: ReactNode }) {
  return (
    <View style={[sharedStyles.container, device.isTablet && sharedStyles.tabletScreenContent]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ content: { minHeight: '100%' } });
