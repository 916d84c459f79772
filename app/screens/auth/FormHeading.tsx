import { Image, StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

/** The logo with a line under it, at the top of the login forms. */
export function FormHeading({ title }: { title: string }) {
  const colors = useColors();
  return (
    <View style={styles.heading}>
      <Image source={require('@/static/images/logo.png')} style={styles.logo} fadeDuration={0} />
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
  logo: { width: 120, height: 120, resizeMode: 'contain' },
  title: { fontSize: 18, lineHeight: 26, marginTop: 10 },
});
