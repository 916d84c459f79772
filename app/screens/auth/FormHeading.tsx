import { Image, type ImageStyle, type StyleProp, StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { useIsOtherServer } from './OtherServer';

/** The app's logo, which would speak for a server that isn't the operator's. */
export const FormLogo = ({ style }: { style?: StyleProp<ImageStyle> }) =>
  useIsOtherServer() ? null : (
    <Image source={require('@/static/images/logo.png')} style={[styles.logo, style]} fadeDuration={0} />
  );

type Props = { title: string; /** Between the logo and the title. */ space?: number };

/** The logo with a line under it, at the top of the login forms. */
export function FormHeading({ title, space = 10 }: Props) {
  const colors = useColors();
  return (
    <View style={styles.heading}>
      <FormLogo style={{ marginBottom: space }} />
      <Text
        accessibilityRole="header"
        style={[sharedStyles.textBold, styles.title, { color: colors.titleText }]}
      >
        {title}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  heading: { alignItems: 'center', paddingTop: 20, paddingBottom: 14 },
  logo: { width: 120, height: 120, resizeMode: 'contain', alignSelf: 'center' },
  title: { fontSize: 18, lineHeight: 26 },
});
