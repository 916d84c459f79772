import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { tellsEncryption } from '@/lib/e2e';
import { showFailure } from '@/lib/showFailure';
import type { KeptFile } from '@/platform/files.types';
import { ComposerInput } from '@/screens/room/composer/ComposerInput';
import type { ComposerInputHandle } from '@/screens/room/composer/ComposerInput.types';
import { SendButton } from '@/screens/room/composer/SendButton';
import { useBottomSpace } from '@/screens/room/composer/useBottomSpace';
import { askToSendInClear } from '@/screens/shared/askToSendInClear';
import { store, useAppSelector } from '@/store';
import { isOnline } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';
import { getHeardNow, isEncryptedNow } from '@/sync/rooms/heardNow';
import { useColors } from '@/theme';
import { LoadingModal } from '@/ui/LoadingModal';
import { useOnePress } from '@/ui/useOnePress';

import { AttachmentStrip } from './AttachmentStrip';
import { SharePreview } from './SharePreview';
import type { ShareRoom } from './types';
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
  // Once the field is there: it is as high as its text.
  useEffect(() => input.current?.change(() => captions.get(selected.path) ?? ''), [captions, selected]);

  const canSend = attachments.some(({ refusal }) => !refusal);

  const handOver = () =>
    onSend(take().map((file) => ({ file, description: captions.get(file.path)?.trim() })));

  const [isWaiting, setWaiting] = useState(false);
  const asking = useRef<object>(undefined);
  const endWait = () => {
    asking.current = undefined;
    setWaiting(false);
  };
  useEffect(() => () => void (asking.current = undefined), []);

  /** Files are not encrypted, and what is written to them goes along. The server may take its time to say so of the room. */
  const askFirst = async () => {
    const own = (asking.current = {});
    const isWanted = () => asking.current === own;
    setWaiting(true);
    try {
      const isSecret = !context || (await isEncryptedNow(context, rid));
      if (!isWanted()) return;
      setWaiting(false);
      const isAgreed = !isSecret || (await askToSendInClear('Captions_not_encrypted'));
      if (isAgreed && isWanted()) handOver();
    } catch (error) {
      if (!isWanted()) return;
      endWait();
      showFailure(error);
    }
  };

  const send = useOnePress(() => {
    const hasCaption = attachments.some(({ path }) => captions.get(path)?.trim());
    // Just after a login the room may have been encrypted, and this device not have heard of it.
    const isUnheard = !!context && isOnline(store.getState()) && !getHeardNow(context).hasAll;
    // The page may end at any moment: what needs no question is handed over at once.
    if (!hasCaption || (tellsEncryption(room) === false && !isUnheard)) handOver();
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
        <View style={[styles.caption, !canSend && styles.hidden]}>
          {/* What is written to a file that stays behind would be lost. */}
          <View style={[styles.field, selected.refusal && styles.hidden]}>
            <ComposerInput
              ref={input}
              onChangeText={(text, isTyped) => isTyped && captions.set(selected.path, text)}
              onSend={send}
              testID="share-view-caption"
            />
          </View>
          <SendButton onPress={send} />
        </View>
        {attachments.length > 1 && (
          <AttachmentStrip attachments={attachments} onPress={select} onRemove={remove} />
        )}
      </View>
      <LoadingModal visible={isWaiting} onLeave={endWait} />
    </>
  );
}

const styles = StyleSheet.create({
  bar: { borderTopWidth: 1 },
  caption: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'flex-end',
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  field: { flex: 1, flexDirection: 'row' },
  hidden: { display: 'none' },
});
