/*
 * Tells the user, in the middle of the window, that there is no server to share to; it takes no
 * props and offers no action.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

export function WithoutServersView() {
  // Renamed to `color` so that both texts can take it as a style in shorthand.
  const { backgroundColor, titleText: color } = useColors();
  return (
    <View style={[styles.container, { backgroundColor }]} testID="without-servers-view">
      <Text style={[sharedStyles.textBold, styles.title, { color }]}>{i18n.t('Without_Servers')}</Text>
      <Text style={[sharedStyles.textRegular, styles.content, { color }]}>
        {i18n.t('You_need_to_access_at_least_one_Zentrel_server_to_share_something')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 15 },
  title: { fontSize: 18 },
  content: { fontSize: 14, lineHeight: 20, marginTop: 8, textAlign: 'center' },
});
