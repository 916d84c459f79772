/*
 * Colours the status bar to suit the theme: dark content on the light theme, light content on any
 * other, unless the caller passes its own values.
 */
import { StatusBar } from 'react-native';

import { useColors, useTheme } from '@/theme';

type Props = { backgroundColor?: string; barStyle?: 'light-content' | 'dark-content' };

export function ThemedStatusBar({ backgroundColor, barStyle }: Props) {
  const { theme } = useTheme();
  const { headerBackground } = useColors();
  return (
    <StatusBar
      animated
      backgroundColor={backgroundColor ?? headerBackground}
      barStyle={barStyle ?? (theme === 'light' ? 'dark-content' : 'light-content')}
    />
  );
}
