import { useLayoutEffect, useRef, useState } from 'react';
import { Platform, StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { tellsEncryption } from '@/lib/e2e';
import { errorText } from '@/lib/errorText';
import { showFailure } from '@/lib/showFailure';
import { useLatest } from '@/lib/useLatest';
import { device } from '@/platform/device';
import { Refusal } from '@/platform/refusal';
import { shareBridge } from '@/platform/shareBridge';
import type { FileToSend } from '@/screens/share/ShareFiles';
import { ShareFrame, shareHeader } from '@/screens/share/ShareFrame';
import { useRefusal } from '@/screens/share/useRefusal';
import { mayCaptionBeRead } from '@/screens/shared/askToSendInClear';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { getEncryption } from '@/sync/encryption/Encryption';
import { hasSessionEnded } from '@/sync/session/loginRefusal';
import { removeUpload } from '@/sync/uploads';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import { lazyPart } from '@/ui/lazyPart';
import { LoadingModal } from '@/ui/LoadingModal';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedTextInput } from '@/ui/ThemedTextInput';

import type { ShareScreenProps } from './routes';
import { sendFiles } from './sending';
import { useShareWindow } from './SharedItems';
import { logIn } from './shareSession';

/** iOS ends an extension that takes more memory than it has left for large pictures. */
const PICTURE_LIMIT = device.isIOS ? 3_000_000 : undefined;

// A browser has it with the app's further screens. On iOS, all of those would take up the window's memory.
const ShareFiles = lazyPart(async () =>
  Platform.OS === 'web'
    ? (await import('@/screens/furtherScreens')).ShareFiles
    : (await import('@/screens/share/ShareFiles')).ShareFiles,
);

/** What another app has handed over, before it goes to a room. The window waits for all of it and closes after it. */
export function ShareView({ navigation, route }: ShareScreenProps<'ShareView'>) {
  const { rid, room } = route.params;
  const shareWindow = useShareWindow();
  const { text, sendText, files, captions } = shareWindow;
  const { focusedBackground, previewTintColor } = useColors();
  // An open room stays with its server.
  const [context] = useState(() => getContext()!);
  const [isSending, setSending] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const isBusy = useRef(false);
  const refusal = useRefusal(route.params);
  const [isText] = useState(files.length === 0);

  const findReason = async () =>
    (await hasSessionEnded(context, getUserSelector(store.getState())))
      ? i18n.t('Logged_out_by_server')
      : undefined;

  /** `work` answers whether all has arrived, and otherwise has told what has not. */
  const send = async (work: () => Promise<boolean>) => {
    if (isBusy.current) return;
    isBusy.current = true;
    setSending(true);
    let isDone = false;
    try {
      await logIn(context);
      shareBridge.release();
      isDone = await work();
    } catch (error) {
      // A server that refuses the login says it in English.
      const ending = error instanceof Refusal && (await findReason());
      if (ending) showErrorAlert(ending, i18n.t('Oops'));
      else showFailure(error);
    }
    if (isDone) return shareWindow.close();
    isBusy.current = false;
    setSending(false);
    setAttempt(attempt + 1);
  };

  const submitText = () =>
    void send(async () => {
      // The last line ends with a break that the window itself has added.
      const msg = text.trimEnd();
      if (!msg) return true;
      const { isSent, reason } = await sendText(context, rid, msg);
      if (isSent) return true;
      const ending = await findReason();
      if (!ending && (await getEncryption(context).needsPassword(rid))) {
        // The app asks for it in the same words.
        showErrorAlert(i18n.t('Enter_Your_Encryption_Password_desc2'), i18n.t('Enter_Your_E2E_Password'));
      } else showErrorAlert(ending ?? errorText(reason) ?? i18n.t('Action_not_done'), i18n.t('Oops'));
      return false;
    });

  /** The app has asked already where it knows the room as encrypted. It may be so only since the app was last open. */
  const mayBeRead = async (taken: FileToSend[]) =>
    !taken.some(({ description }) => description) ||
    tellsEncryption(room) !== false ||
    mayCaptionBeRead(context, rid);

  const submitFiles = (taken: FileToSend[]) =>
    void send(async () => {
      if (!(await mayBeRead(taken))) return false;
      const { failed, unstored } = await sendFiles(context, rid, taken);
      failed.forEach(({ path }) => shareWindow.leaveToRoom(path));
      const left = taken.length > 0 ? [...failed, ...unstored] : files;
      shareWindow.drop(taken.flatMap(({ file }) => (left.includes(file) ? [] : file.path)));
      if (left.length > 0) {
        const lines = [await findReason(), ...left.map(({ name }) => name)].filter(Boolean);
        showErrorAlert(lines.join('\n'), i18n.t('Error_uploading'));
      }
      return left.length === 0;
    });

  const submitRef = useLatest(submitText);

  useLayoutEffect(() => {
    navigation.setOptions({
      ...shareHeader({ room }),
      headerTintColor: previewTintColor,
      headerRight: () =>
        isText && !refusal ? (
          <HeaderButton.Container>
            <HeaderButton.Item
              title={i18n.t('Send')}
              onPress={() => submitRef.current()}
              buttonStyle={{ color: previewTintColor }}
              testID="share-view-send"
            />
          </HeaderButton.Container>
        ) : null,
    });
  }, [navigation, room, previewTintColor, isText, refusal, submitRef]);

  const takeOut = (path: string) => {
    shareWindow.drop([path]);
    void removeUpload(context, { id: path });
  };

  return (
    <ShareFrame refusal={refusal}>
      {isText ? (
        <ThemedTextInput
          value={text}
          onChangeText={shareWindow.setText}
          multiline
          autoFocus={!refusal}
          autoCorrect={false}
          autoCapitalize="none"
          accessibilityLabel={i18n.t('Message')}
          style={[sharedStyles.textRegular, styles.editor, { backgroundColor: focusedBackground }]}
          testID="share-view-text"
        />
      ) : (
        <ShareFiles
          // What has arrived is gone from the next attempt.
          key={attempt}
          context={context}
          rid={rid}
          room={room}
          files={files}
          captions={captions}
          pictureLimit={PICTURE_LIMIT}
          onSend={submitFiles}
          onRemove={takeOut}
        />
      )}
      <LoadingModal visible={isSending} />
    </ShareFrame>
  );
}

/** Fetches what shows the files, so that it stands once a room is chosen. */
ShareView.preload = ShareFiles.preload;

const styles = StyleSheet.create({
  editor: {
    flex: 1,
    padding: 15,
    fontSize: 16,
    lineHeight: 24,
    textAlignVertical: 'top',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
