/*
 * Takes texts and files from the composer and starts one send per item to all chosen rooms, each
 * shown as a card in a scrolling list. Files wait in a strip above the input until they are sent.
 * The tasks are held twice: in state for drawing, and in a ref that the cleanup reads. On leaving,
 * that cleanup hands the begun tasks to `leaveTasks` and unloads the voice player.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import type { ScreenProps } from '@/navigation/types';
import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { Composer } from '@/screens/room/composer/Composer';
import type { ComposerInputHandle } from '@/screens/room/composer/ComposerInput.types';
import { GROUP_SEND } from '@/screens/room/composer/drafts';
import { useDraft } from '@/screens/room/composer/useDraft';
import { AttachmentStrip } from '@/screens/share/AttachmentStrip';
import { getContext } from '@/sync/context';
import { sendFileToRooms, sendTextToRooms } from '@/sync/groupSend/groupSend';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { describeRecipients } from './describeRecipients';
import { leaveTasks } from './leaveTasks';
import { type GroupSendTask, TaskCard } from './TaskCard';
import { usePendingFiles } from './usePendingFiles';

/** Sends texts and files to many rooms at once, and tells how each of them fares. */
export function SendMessageQueueView({ route }: ScreenProps<'SendMessageQueueView'>) {
  // Kept from the first render, because running sends, the room count of the cards and
  // `leaveTasks` must all refer to the same list in the same order.
  const [{ rooms }] = useState(route.params);
  // Taken once, so that a later change of workspace doesn't redirect what is sent from here.
  const [context] = useState(getContext);
  const { backgroundColor, auxiliaryText } = useColors();
  const input = useRef<ComposerInputHandle>(null);
  // Whoever goes back to choose others finds the text again.
  const draft = useDraft(input, context, GROUP_SEND);
  const list = useRef<ScrollView>(null);
  const [tasks, setTasks] = useState<GroupSendTask[]>([]);
  const { attachments, receive, remove, take } = usePendingFiles();

  // Must be changed in place and never replaced: the cleanup below holds this very array, and so
  // also sees tasks added after the effect ran. The `tasks` state would be a stale, empty list
  // there.
  const underway = useRef<GroupSendTask[]>([]);
  useEffect(() => {
    const begun = underway.current;
    return () => {
      if (context) leaveTasks(context, begun, rooms);
      voicePlayer.unload();
    };
  }, [context, rooms]);

  // The content also changes its height when a preview loads or a failure is listed. Only a new
  // task may scroll the list, or the user would be torn away from an older card.
  const isGrown = useRef(false);
  const add = (added: GroupSendTask[]) => {
    underway.current.push(...added);
    isGrown.current = true;
    // Tasks are only ever appended, which is why their place can serve as the key of a card.
    setTasks((queue) => [...queue, ...added]);
  };
  const showNewest = () => {
    if (isGrown.current) list.current?.scrollToEnd();
    isGrown.current = false;
  };

  const sendText = (text: string) => {
    // Text of nothing but whitespace is ignored, and without a context nothing can be sent.
    if (!context || !text.trim()) return;
    add([{ text, send: sendTextToRooms(context, rooms, text) }]);
    // As in a room: an app that is killed would offer it to everybody again.
    draft.flush();
  };

  const sendFiles = () => {
    if (!context) return;
    // A refused file still becomes a task, without `send`, so that its card can say why nothing
    // happens.
    const toTask = (file: (typeof attachments)[number]): GroupSendTask =>
      file.refusal ? { file } : { file, send: sendFileToRooms(context, rooms, file, file.description) };
    // `take` empties the waiting list at once, so a second press before the next render gets no
    // files and sends nothing twice.
    add(take().map(toTask));
  };

  return (
    <ThemedSafeAreaView testID="room-view">
      <ThemedStatusBar />
      <ScrollView
        ref={list}
        onContentSizeChange={showNewest}
        keyboardShouldPersistTaps="handled"
        style={styles.queue}
        contentContainerStyle={styles.content}
      >
        <View style={[styles.recipients, { backgroundColor }]}>
          <Text
            style={[sharedStyles.textRegular, styles.names, { color: auxiliaryText }]}
            testID="group-send-recipients"
          >
            {describeRecipients(rooms)}
          </Text>
        </View>
        {tasks.map((task, place) => (
          <TaskCard key={place} task={task} roomCount={rooms.length} />
        ))}
      </ScrollView>
      <Composer
        input={input}
        testID="messagebox-input"
        context={context}
        onChangeText={draft.note}
        onSend={sendText}
        onSendFiles={attachments.length > 0 ? sendFiles : undefined}
        onChooseFiles={receive}
        onRecorded={(file, seconds) => receive([{ ...file, description: `${seconds}` }])}
      >
        <AttachmentStrip attachments={attachments} onRemove={remove} />
      </Composer>
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  queue: { flex: 1 },
  content: { padding: 12, gap: 15 },
  recipients: { padding: 12, borderRadius: 6 },
  names: { fontSize: 14, lineHeight: 20 },
});
