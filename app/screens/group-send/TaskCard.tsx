/*
 * Shows one task of a group send: its text or file above, and below it how many rooms have it. The
 * counts come live from the `send` of the task, which acts as an external store. A task without
 * `send` gets a fixed error note instead.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { Markdown } from '@/screens/message/markdown/Markdown';
import type { GroupSend } from '@/sync/groupSend/groupSend';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { FilePreview } from './FilePreview';
import type { PendingFile } from './usePendingFiles';

/** What is sent to all rooms. A file that may not be sent has no `send`. */
export type GroupSendTask = { send?: GroupSend } & ({ text: string } | { file: PendingFile });

type Props = { task: GroupSendTask; roomCount: number };

/** One text or file, and how many rooms have it. */
export const TaskCard = ({ task, roomCount }: Props) => (
  <View style={styles.card} testID="group-send-task">
    {'file' in task ? <FilePreview file={task.file} /> : <TextBubble text={task.text} />}
    {task.send ? (
      <Status send={task.send} roomCount={roomCount} isUpload={'file' in task} />
    ) : (
      <Note icon="error-outline" isBad text="文件尺寸过大或文件类型不支持上传" />
    )}
  </View>
);

function TextBubble({ text }: { text: string }) {
  const { bubble, borderColor } = useColors();
  return (
    <View style={[styles.bubble, { backgroundColor: bubble, borderColor }]}>
      <Markdown msg={text} />
    </View>
  );
}

function Status({ send, roomCount, isUpload }: { send: GroupSend; roomCount: number; isUpload: boolean }) {
  const { auxiliaryText } = useColors();
  // React calls both functions detached from `send`, so they can't depend on `this`. `read` has to
  // return the same object until something changes, or React would render again and again.
  const { successCount, failed, progress } = useSyncExternalStore(send.subscribe, send.read);
  // Failures count as done too, since the send moves on to the next room after them.
  const done = successCount + failed.length;
  // Names the room that is being served, counted from 1. With five rooms, two successes and one
  // failure at 40 percent it reads "任务4:40%". Once all rooms are done it is empty, and for texts
  // it is empty throughout.
  const current = isUpload && done < roomCount ? `任务${done + 1}:${progress}%` : '';
  // The closing words appear only if every room was reached. After a failure the line ends without
  // them, and the names of the rooms left out follow below.
  return (
    <View accessibilityLiveRegion="polite">
      <View style={styles.status}>
        <Note icon="check" text={`成功:${successCount}`} />
        <Note icon="error-outline" isBad text={`失败:${failed.length}`} />
        <Text style={[sharedStyles.textRegular, styles.note, { color: auxiliaryText }]}>
          {successCount === roomCount ? '（发送完毕）' : current}
        </Text>
      </View>
      {failed.length > 0 && (
        <Text style={[sharedStyles.textRegular, styles.note, { color: auxiliaryText }]}>
          {i18n.t('Not_received_by', { names: failed.map(({ name }) => name).join('、') })}
        </Text>
      )}
    </View>
  );
}

function Note({ icon, text, isBad }: { icon: GlyphName; text: string; isBad?: boolean }) {
  const { actionTintColor, dangerColor } = useColors();
  // Colour is chosen by `isBad` alone, so an error icon passed without it would appear in the
  // ordinary tint.
  const color = isBad ? dangerColor : actionTintColor;
  return (
    <View style={styles.status}>
      <CustomIcon name={icon} size={16} color={color} />
      <Text style={[sharedStyles.textRegular, styles.note, { color }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'flex-start', gap: 6 },
  bubble: {
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 5,
  },
  status: { flexDirection: 'row', alignItems: 'center', columnGap: 6 },
  note: { fontSize: 14, lineHeight: 20 },
});
