/*
 * Shows the poster that invites others and offers to send its link or to save it as a picture. One
 * answer from the server feeds both: its url goes to the two share buttons, and the whole of it to
 * the poster. The view behind the poster's ref is what gets photographed, so saving stays disabled
 * until the poster reports that it is complete. The share buttons need no more than the link and
 * can work before that.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, type View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { album } from '@/platform/album';
import { isFailure } from '@/platform/failure';
import { FRIEND, messenger, MOMENTS } from '@/platform/messenger';
import { permissions } from '@/platform/permissions';
import { shareSheet } from '@/platform/shareSheet';
import { takePicture } from '@/platform/viewPicture';
import { copyText } from '@/screens/shared/copyText';
import { useAnswer } from '@/screens/shared/useAnswer';
import { offerRestart } from '@/sync/session/offerRestart';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { Touchable } from '@/ui/Touchable';

import { Poster } from './Poster';

const FILE_NAME = 'Halvora.jpg';

/**
 * Tries the ways to send in turn: the messenger where there is one, else the share sheet, and the
 * clipboard when the sheet answers with something falsy. The scene matters to the messenger alone;
 * without it both buttons do the same.
 */
async function share(link: string, scene: typeof FRIEND | typeof MOMENTS) {
  if (messenger) messenger.share(link, scene);
  else if (!(await shareSheet.share(link))) await copyText(link);
}

/** A poster by which others join, to be sent or saved. */
export function InviteFriendView() {
  const { tintColor } = useColors();
  const poster = useRef<View>(null);
  // A ref and not state, since it changes at once: a second tap that comes before the next render
  // already finds it true. Nothing on screen depends on it.
  const isSaving = useRef(false);
  const [isComplete, setComplete] = useState(false);
  const { answer, failure, retry } = useAnswer('invitation', ({ client }) => client.getInvitation());
  const link = answer?.url;

  const save = async () => {
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      const picture = await takePicture(poster);
      // Leaves without a message when permission isn't granted. The finally block still runs, so
      // the user can try again.
      if ((await permissions.request('WRITE_EXTERNAL_STORAGE')) !== 'granted') return;
      await album.save(picture, FILE_NAME);
      showErrorAlert('保存到相册成功', '提示');
    } catch (error) {
      logError(error);
      // A refusal by the album has a text of its own and skips the offer to restart. For other
      // errors that offer comes first, and the general message follows only if it comes to
      // nothing.
      const isRefused = isFailure(error, 'Album_refused');
      // A browser draws the picture by code that it fetches only now.
      if (!isRefused && (await offerRestart())) return;
      showErrorAlert(isRefused ? i18n.t('Album_refused') : '保存到相册失败', '错误提示');
    } finally {
      isSaving.current = false;
    }
  };

  const shareButton = (title: string, scene: typeof FRIEND | typeof MOMENTS) => (
    <Button
      title={title}
      backgroundColor={tintColor}
      disabled={!link}
      onPress={() => link && share(link, scene)}
      style={styles.button}
    />
  );

  return (
    <ThemedSafeAreaView testID="invite_friend-view">
      <ThemedStatusBar />
      <ScrollView contentContainerStyle={styles.content}>
        <Poster
          ref={poster}
          invitation={answer}
          failure={failure}
          onRetry={retry}
          onComplete={() => setComplete(true)}
        />
        {shareButton('发送给微信好友', FRIEND)}
        {shareButton('分享到朋友圈', MOMENTS)}
        <Touchable
          onPress={save}
          disabled={!isComplete}
          style={[styles.save, !isComplete && sharedStyles.opacity5]}
        >
          <Text style={[sharedStyles.textRegular, styles.saveText, { color: tintColor }]}>保存到相册</Text>
        </Touchable>
      </ScrollView>
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', paddingVertical: 20 },
  button: { width: 250, minHeight: 50 },
  save: { height: 44, justifyContent: 'center', paddingHorizontal: 20 },
  saveText: { fontSize: 14 },
});
