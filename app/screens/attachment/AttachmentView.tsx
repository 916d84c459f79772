import type { StackScreenProps } from '@react-navigation/stack';
import { useLayoutEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { Attachment } from '@/database';
import i18n from '@/i18n';
import { pictureSource } from '@/screens/message/parts/pictureSource';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import * as HeaderButton from '@/ui/HeaderButton';
import { ImageViewer } from '@/ui/ImageViewer';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { Touchable } from '@/ui/Touchable';

import { AttachedVideo } from './AttachedVideo';
import { decodeTitle } from './fileName';
import { useSaving } from './useSaving';

type Props = StackScreenProps<{ AttachmentView: { attachment: Attachment } }>;

/** One picture or video of a message, as large as the window lets it be. */
export function AttachmentView({ navigation, route }: Props) {
  const { attachment } = route.params;
  const { backgroundColor, previewBackground, previewTintColor } = useColors();
  const { bottom } = useSafeAreaInsets();
  const { id, token } = useAppSelector(getUserSelector);
  const baseUrl = useAppSelector((state) => state.server.server);
  const maySave = useAppSelector((state) => state.settings.Allow_Save_Media_to_Gallery !== false);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);
  const { save, isSaving } = useSaving(attachment);

  const title = decodeTitle(attachment.title);
  const isPicture = Boolean(attachment.image_url);
  const url = String(attachment.image_url || attachment.video_url || '');
  const source = useMemo(
    () => pictureSource(url, { user: { id, token }, baseUrl }),
    [url, id, token, baseUrl],
  );

  useLayoutEffect(() => {
    const buttonStyle = { color: previewTintColor };
    navigation.setOptions({
      title,
      headerStyle: { backgroundColor: previewBackground },
      headerTintColor: previewTintColor,
      headerTitleStyle: { color: previewTintColor, marginHorizontal: 10 },
      headerLeft: () => (
        <HeaderButton.CloseModal
          navigation={navigation}
          buttonStyle={buttonStyle}
          testID="close-attachment-view"
        />
      ),
      headerRight: maySave
        ? () => <HeaderButton.Download onPress={save} buttonStyle={buttonStyle} testID="save-image" />
        : undefined,
    });
  }, [navigation, title, previewBackground, previewTintColor, maySave, save]);

  const content = {
    source,
    onLoad: () => setState('loaded'),
    onError: () => setState('failed'),
  };
  const tryAgain = () => {
    setState('loading');
    setAttempt(attempt + 1);
  };

  return (
    <View style={[styles.screen, { backgroundColor, paddingBottom: bottom }]} testID="attachment-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor={previewBackground} />
      {state === 'failed' ? (
        <Failure onPress={tryAgain} />
      ) : isPicture ? (
        <ImageViewer key={attempt} accessibilityLabel={title} {...content} />
      ) : (
        <AttachedVideo key={attempt} {...content} />
      )}
      {(state === 'loading' || isSaving) && (
        <View style={styles.loading}>
          <LoadingIndicator size="large" absolute />
        </View>
      )}
    </View>
  );
}

function Failure({ onPress }: { onPress: () => void }) {
  const { auxiliaryText, dangerColor } = useColors();
  return (
    <Touchable onPress={onPress} style={styles.failure} testID="attachment-retry">
      <CustomIcon name="warning" size={40} color={dangerColor} />
      <Text style={[sharedStyles.textMedium, styles.hint, { color: auxiliaryText }]}>
        {i18n.t('Try_again')}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  loading: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  failure: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
  hint: { fontSize: 16, lineHeight: 24 },
});
