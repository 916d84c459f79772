import { Platform, StyleSheet, Text, View } from 'react-native';

import { hasMemberServices } from '@/client/operations/membership';
import i18n from '@/i18n';
import { nameServer } from '@/lib/nameServer';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { splitHost } from './splitHost';

/** Whether the server at hand is somebody else's, to whom nothing may be said that opens an account at the operator's. */
export const useIsOtherServer = () =>
  useAppSelector(({ server }) => !!server.server && !hasMemberServices(server));

/** Whether the login may be filled in and saved. A browser files it under the page's address, as one of the operator's. */
export const useIsLoginSaved = () => !useIsOtherServer() || Platform.OS !== 'web';

/**
 * Stands first on every screen where a login or a code is typed, in place of the app's logo: a link can lead to a server
 * that asks for what belongs to the operator's.
 */
export function OtherServer() {
  const { chatComponentBackground, dangerColor, titleText, bodyText } = useColors();
  const server = useAppSelector((state) => state.server.server);
  if (!useIsOtherServer()) return null;
  const { before, end, path } = splitHost(nameServer(server));
  return (
    <View style={[styles.card, { backgroundColor: chatComponentBackground, borderColor: dangerColor }]}>
      <View style={styles.row}>
        <CustomIcon name="warning" size={20} color={dangerColor} />
        <Text style={[sharedStyles.textSemibold, styles.title, { color: titleText }]}>
          {i18n.t('Other_server')}
        </Text>
      </View>
      <Text
        selectable
        style={[sharedStyles.textRegular, styles.host, { color: bodyText }]}
        testID="login-view-server"
      >
        {before}
        <Text style={[sharedStyles.textBold, styles.end, { color: titleText }]}>{end}</Text>
        {path}
      </Text>
      <Text style={[sharedStyles.textRegular, styles.hint, { color: bodyText }]}>
        {i18n.t('Other_server_hint')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', marginVertical: 12, padding: 16, borderWidth: 1, borderRadius: 10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: 15, lineHeight: 22 },
  host: { marginVertical: 8, fontSize: 16, lineHeight: 28, textAlign: 'center', writingDirection: 'ltr' },
  end: { fontSize: 20 },
  hint: { fontSize: 13, lineHeight: 20, textAlign: 'center' },
});
