import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { tellsEncryption } from '@/lib/e2e';
import { showFailure } from '@/lib/showFailure';
import type { KeptFile } from '@/platform/files.types';
import { ComposerInput } from '@/screens/room/composer/ComposerInput';
import type { ComposerInputHandle } from '@/screens/room/composer/ComposerInput.types';
import { SendButton } from '@/screens/room/composer/SendButton';
import { useBottomSpace } from '@/screens/room/composer/useBottomSpace';
import { askToSendInClear } from '@/screens/shared/askToSendInClear';
import { useAppSelector } from '@/store';
import type { ServerContext } from '@/sync/context';
import { getEncryption } from '@/sync/encryption/Encryption';
import { useColors } from '@/theme';
import { useOnePress } from '@/ui/useOnePress';

import { AttachmentStrip } from './AttachmentStrip';
import { SharePreview } from './SharePreview';
import type { ShareAttachment, ShareRoom } from './types';
import { type FilesOwner, useShareFiles } from './useShareFiles';

export type FileToSend = { file: KeptFile; description?: string };

type Props = FilesOwner & {
  context: ServerContext | undefined;
  /** Where they go. */
  rid: string;
  room: ShareRoom;
  files: KeptFile[];
  /** By the files' paths, where they outlive the screen. */
  captions?: Map<string, string>;
  /** In bytes, from which on pictures are not drawn. */
  pictureLimit?: number;
  /** Gets what the server takes; nothing more at a further press. */
  onSend(files: FileToSend[]): void;
};

/** Files that are about to be sent, with a caption for each. */
export function ShareFiles({
  context,
  rid,
  room,
  files,
  captions: given,
  pictureLimit,
  onSend,
  ...owner
}: Props) {
  const { messageboxBackground, borderColor } = useColors();
  const { bar, onLayout, space } = useBottomSpace();
  const limits = useAppSelector((state) => state.settings);
  const maxSize = limits.FileUpload_MaxFileSize as number | undefined;
  const { attachments, selected, select, remove, take } = useShareFiles(
    files,
    {
      allowList: limits.FileUpload_MediaTypeWhiteList as string | undefined,
      maxSize,
      pictureLimit,
    },
    owner,
  );

  const input = useRef<ComposerInputHandle>(null);
  const [captions] = useState(() => given ?? new Map<string, string>());
  const showCaption = ({ path }: ShareAttachment) => input.current?.change(() => captions.get(path) ?? '');

  const begin = useEffectEvent(() => showCaption(selected));
  useEffect(() => begin(), []);

  const choose = (file: ShareAttachment) => {
    select(file);
    showCaption(file);
  };

  const takeOut = (file: ShareAttachment) => {
    showCaption(remove(file));
  };

  const handOver = () => onSend(take().map((file) => ({ file, description: captions.get(file.path) })));

  /** Files are not encrypted, and what is written to them goes along. */
  const askFirst = async () => {
    try {
      const isSecret = !context || (await getEncryption(context).isEncrypted(rid));
      if (!isSecret || (await askToSendInClear('Captions_not_encrypted'))) handOver();
    } catch (error) {
      showFailure(error);
    }
  };

  const send = useOnePress(() => {
    const hasCaption = attachments.some(({ path }) => captions.get(path)?.trim());
    // The page may end at any moment: what needs no question is handed over at once.
    if (!hasCaption || tellsEncryption(room) === false) handOver();
    else void askFirst();
  });

  return (
    <>
      <SharePreview key={selected.path} file={selected} maxSize={maxSize} />
      <View
        ref={bar}
        onLayout={onLayout}
        style={[styles.bar, { backgroundColor: messageboxBackground, borderColor, paddingBottom: space }]}
      >
        <View style={styles.caption}>
          <ComposerInput
            ref={input}
            onChangeText={(text, isTyped) => isTyped && captions.set(selected.path, text)}
            onSend={send}
            testID="share-view-caption"
          />
          <SendButton onPress={send} />
        </View>
        {attachments.length > 1 && (
          <AttachmentStrip attachments={attachments} onPress={choose} onRemove={takeOut} />
        )}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  bar: { borderTopWidth: 1 },
  caption: { flexDirection: 'row', alignItems: 'flex-end', paddingHorizontal: 12, paddingVertical: 8 },
});
