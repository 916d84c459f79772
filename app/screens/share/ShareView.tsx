import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { isBlocked } from '@/lib/rooms';
import type { ScreenProps } from '@/navigation/types';
import { ComposerInput } from '@/screens/room/composer/ComposerInput';
import type { ComposerInputHandle } from '@/screens/room/composer/ComposerInput.types';
import { SendButton } from '@/screens/room/composer/SendButton';
import { useBottomSpace } from '@/screens/room/composer/useBottomSpace';
import { useReadOnly } from '@/screens/room/isReadOnly';
import { sendFile } from '@/screens/room/uploads/sendFile';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { getContext } from '@/sync/context';
import * as HeaderButton from '@/ui/HeaderButton';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { AttachmentStrip } from './AttachmentStrip';
import { SharePreview } from './SharePreview';
import { ShareViewHeader } from './ShareViewHeader';
import type { ShareAttachment } from './types';
import { useShareFiles } from './useShareFiles';

type Props = ScreenProps<'ShareView'>;

function HeaderBackground() {
  const { previewBackground } = useColors();
  return <View style={[StyleSheet.absoluteFill, { backgroundColor: previewBackground }]} />;
}

function CloseButton({ navigation }: Pick<Props, 'navigation'>) {
  const { previewTintColor } = useColors();
  return <HeaderButton.CloseModal navigation={navigation} buttonStyle={{ color: previewTintColor }} />;
}

/** What is about to be sent, with a caption for each file. */
export function ShareView(props: Props) {
  const { backgroundColor, titleText, previewBackground } = useColors();
  const { navigation, route } = props;
  const { room } = route.params;

  useLayoutEffect(() => {
    navigation.setOptions({
      headerTitleAlign: 'left',
      headerTitle: () => <ShareViewHeader {...route.params} />,
      headerLeft: () => <CloseButton navigation={navigation} />,
      headerBackground: () => <HeaderBackground />,
    });
  }, [navigation, route]);

  const isReadOnly = useReadOnly(room);
  const notice = isBlocked(room) ? 'This_room_is_blocked' : isReadOnly && 'This_room_is_read_only';
  return (
    <View style={[styles.screen, { backgroundColor }]} testID="share-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor={previewBackground} />
      {notice ? (
        <View style={styles.notice}>
          <Text style={[sharedStyles.textBold, styles.noticeText, { color: titleText }]}>
            {i18n.t(notice)}
          </Text>
        </View>
      ) : (
        <Files {...props} />
      )}
    </View>
  );
}

function Files({ navigation, route }: Props) {
  const { rid, thread, attachments: given } = route.params;
  const { messageboxBackground, borderColor } = useColors();
  const { bar, onLayout, space } = useBottomSpace();
  const [context] = useState(getContext);
  const limits = useAppSelector((state) => state.settings);
  const { attachments, selected, select, remove, take } = useShareFiles(given, {
    allowList: limits.FileUpload_MediaTypeWhiteList as string | undefined,
    maxSize: limits.FileUpload_MaxFileSize as number | undefined,
  });

  const input = useRef<ComposerInputHandle>(null);
  const captions = useRef(new Map<string, string>());
  const keepCaption = () => captions.current.set(selected.path, input.current?.read() ?? '');
  const showCaption = ({ path }: ShareAttachment) =>
    input.current?.change(() => captions.current.get(path) ?? '');

  const choose = (file: ShareAttachment) => {
    keepCaption();
    select(file);
    showCaption(file);
  };

  const takeOut = (file: ShareAttachment) => {
    keepCaption();
    showCaption(remove(file));
  };

  const send = () => {
    keepCaption();
    const taken = take();
    navigation.pop();
    if (!context) return;
    for (const file of taken) {
      const description = captions.current.get(file.path);
      void sendFile(context, { rid, tmid: thread?.id, file, description });
    }
  };

  return (
    <>
      <SharePreview key={selected.path} file={selected} />
      <View
        ref={bar}
        onLayout={onLayout}
        style={[styles.bar, { backgroundColor: messageboxBackground, borderColor, paddingBottom: space }]}
      >
        <View style={styles.caption}>
          <ComposerInput ref={input} onChangeText={() => {}} onSend={send} testID="share-view-caption" />
          <SendButton onPress={send} />
        </View>
        {attachments.length > 1 && (
          <AttachmentStrip
            attachments={attachments}
            selected={selected}
            onPress={choose}
            onRemove={takeOut}
          />
        )}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  notice: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  noticeText: { fontSize: 18, textAlign: 'center' },
  bar: { borderTopWidth: 1 },
  caption: { flexDirection: 'row', alignItems: 'flex-end', paddingHorizontal: 12, paddingVertical: 8 },
});
