import { useLayoutEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { ScreenProps } from '@/navigation/types';
import { useEscape } from '@/navigation/useEscape';
import { pictureSource } from '@/screens/message/parts/pictureSource';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import { ImageViewer } from '@/ui/ImageViewer';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { TryAgain } from '@/ui/TryAgain';

import { AttachedVideo } from './AttachedVideo';
import { decodeTitle } from './fileName';
import { useSaving } from './useSaving';

/** One picture or video of a message, as large as the window lets it be. */
export function AttachmentView({ navigation, route }: ScreenProps<'AttachmentView'>) {
  const { attachment } = route.params;
  const { backgroundColor, previewBackground, previewTintColor } = useColors();
  const { bottom } = useSafeAreaInsets();
  const { id, token } = useAppSelector(getUserSelector);
  const baseUrl = useAppSelector((state) => state.server.server);
  const maySave = useAppSelector((state) => state.settings.Allow_Save_Media_to_Gallery !== false);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);
  useEscape(navigation.goBack);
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
        <TryAgain onPress={tryAgain} testID="attachment-retry" />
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

const styles = StyleSheet.create({
  screen: { flex: 1 },
  loading: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
