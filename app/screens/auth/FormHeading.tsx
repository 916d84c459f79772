import { Image, type ImageStyle, type StyleProp, StyleSheet, Text, View } from 'react-native';

import { nameServer } from '@/lib/nameServer';
import { BASE_API_URL } from '@/platform/buildSettings';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

export const FormLogo = ({ style }: { style?: StyleProp<ImageStyle> }) => (
  <Image source={require('@/static/images/logo.png')} style={[styles.logo, style]} fadeDuration={0} />
);

type Props = { title: string; /** Between the logo and the title. */ space?: number };

/** The logo with a line under it, at the top of the login forms. A server that isn't the app's own is named. */
export function FormHeading({ title, space = 10 }: Props) {
  const colors = useColors();
  const server = useAppSelector((state) => state.server.server);
  return (
    <View style={styles.heading}>
      <FormLogo style={{ marginBottom: space }} />
      <Text
        accessibilityRole="header"
        style={[sharedStyles.textBold, styles.title, { color: colors.titleText }]}
      >
        {title}
      </Text>
      {server && server !== BASE_API_URL ? (
        <Text
          style={[sharedStyles.textRegular, styles.server, { color: colors.bodyText }]}
          testID="login-view-server"
        >
          {nameServer(server)}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  heading: { alignItems: 'center', paddingTop: 20, paddingBottom: 14 },
  logo: { width: 120, height: 120, resizeMode: 'contain', alignSelf: 'center' },
  title: { fontSize: 18, lineHeight: 26 },
  server: { marginTop: 4, fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
