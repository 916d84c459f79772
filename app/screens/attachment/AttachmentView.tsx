/*
 * Shows one picture or video of a message under a header that closes it and, if allowed, saves it.
 * Two states decide what is drawn: the status from `useMediaSource` picks between the medium, a
 * retry and a note about the file, and `outcome` tells how the medium fared once shown. Failures
 * go back to the hook, anything else into `outcome`.
 */
import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { ScreenProps } from '@/navigation/types';
import { useEscape } from '@/navigation/useEscape';
import { UnshownFile } from '@/screens/message/parts/UnshownFile';
import { useMediaSource } from '@/screens/message/parts/useMediaSource';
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
import type { VideoOutcome } from './useVideoReport';

/** One picture or video of a message, as large as the window lets it be. */
export function AttachmentView({ navigation, route }: ScreenProps<'AttachmentView'>) {
  const { attachment } = route.params;
  const { backgroundColor, previewBackground, previewTintColor } = useColors();
  const { bottom } = useSafeAreaInsets();
  const user = useAppSelector(getUserSelector);
  const baseUrl = useAppSelector((state) => state.server.server);
  // Only an explicit false forbids saving; a setting that is missing allows it.
  const maySave = useAppSelector((state) => state.settings.Allow_Save_Media_to_Gallery !== false);
  const [outcome, setOutcome] = useState<VideoOutcome>();
  useEscape(navigation.goBack);
  const { save, isSaving } = useSaving(attachment);

  const title = decodeTitle(attachment.title);
  const isPicture = Boolean(attachment.image_url);
  // The picture's address wins where an attachment has both, in step with `isPicture`, so the
  // address and the kind given to the hook agree.
  const url = String(attachment.image_url || attachment.video_url || '');
  const kind = isPicture ? 'picture' : 'video';
  const { status, source, onError, loadAgain, key } = useMediaSource(url, { user, baseUrl }, kind);
  const file = { link: url, name: title, user, baseUrl };

  // A layout effect sets the header before the screen is painted, so it doesn't flash in other
  // colours. `save` is a dependency because the button holds on to the function it was given.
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

  // A failure isn't kept as an outcome, since the hook's status answers for it. "heard" is kept:
  // the player stays, and the note is laid over it.
  const follow = (next: VideoOutcome) => {
    if (next === 'failed') onError();
    else setOutcome(next);
  };

  // A failed or unreadable file takes the place of the medium, whatever its kind. A video is
  // mounted only once its source has a `uri`, while a picture gets the source as it is. The
  // indicator shows until the first outcome, and again during saving.
  return (
    <View style={[styles.screen, { backgroundColor, paddingBottom: bottom }]} testID="attachment-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor={previewBackground} />
      {status === 'failed' ? (
        <TryAgain onPress={loadAgain} testID="attachment-retry" />
      ) : status === 'unreadable' ? (
        <UnshownFile {...file} />
      ) : isPicture ? (
        <ImageViewer
          key={key}
          source={source}
          accessibilityLabel={title}
          onLoad={() => setOutcome('seen')}
          onError={onError}
        />
      ) : source.uri ? (
        <AttachedVideo key={key} source={source} onOutcome={follow} />
      ) : null}
      {outcome === 'heard' && (
        <View style={styles.note}>
          <UnshownFile {...file} />
        </View>
      )}
      {((status === 'shown' && !outcome) || isSaving) && (
        <View style={styles.loading}>
          <LoadingIndicator size="large" absolute />
        </View>
      )}
    </View>
  );
}

/**
 * The loading layer covers the whole screen but lets touches through to what lies below.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  // The player's controls stay free.
  note: { position: 'absolute', top: '25%', alignSelf: 'center', height: 120 },
  loading: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
