import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import type { RoomNaming } from '@/lib/rooms';
import { useAppDispatch, useAppSelector } from '@/shell/store';
import { userTyping } from '@/shell/store/actions/room';
import { getUserSelector } from '@/shell/store/selectors';
import { useColors } from '@/shell/theme';
import { getContext } from '@/sync/context';

import { ComposerInput } from './ComposerInput';
import type { ComposerInputHandle } from './ComposerInput.types';
import { type Outgoing, type Reply, runCommand, toOutgoing } from './outgoing';
import { ReplyingPreview } from './ReplyingPreview';
import { SendButton } from './SendButton';
import { SendToChannel } from './SendToChannel';
import { runPreview, SuggestionStrip, useSuggestions } from './suggestions';
import { createTypingSignal } from './typingSignal';
import { useBottomSpace } from './useBottomSpace';
import { useComposerKeys } from './useComposerKeys';
import { useDraft } from './useDraft';

export type MessageBoxProps = {
  rid: string;
  /** Set when the composer writes into a thread. */
  tmid?: string;
  /** For the links of quotes. */
  room: RoomNaming;
  /** The message being answered. */
  replying?: Reply;
  /** The user ended the reply, sent it, or gets it back because it could not be stored. */
  onReplyChange: (reply: Reply | undefined) => void;
  /** Takes a message to be sent. Rejects when it could not even be stored; the text then returns to the field. */
  onSubmit: (message: Outgoing) => Promise<unknown>;
};

/** The composer of a room or a thread. What is typed stays with its place, also when that changes. */
export const MessageBox = (props: MessageBoxProps) => (
  <PlaceMessageBox key={JSON.stringify([props.rid, props.tmid])} {...props} />
);

const NOT_STORED = '消息未能保存，内容已放回输入框';

function PlaceMessageBox({ rid, tmid, room, replying, onReplyChange, onSubmit }: MessageBoxProps) {
  const { messageboxBackground, borderColor } = useColors();
  const dispatch = useAppDispatch();
  const server = useAppSelector((state) => state.server.server);
  const username = useAppSelector((state) => getUserSelector(state).username);
  const threadsEnabled = useAppSelector((state) => Boolean(state.settings.Threads_enabled));
  const { bar, onLayout, space } = useBottomSpace();

  const input = useRef<ComposerInputHandle>(null);
  const [hasText, setHasText] = useState(false);
  const [tshow, setTshow] = useState(false);
  const [context] = useState(getContext);
  const draft = useDraft(input, context, rid, tmid);
  const [typing] = useState(() => createTypingSignal((isTyping) => dispatch(userTyping(rid, isTyping))));
  useEffect(() => typing.end, [typing]);

  useEffect(() => {
    if (replying) input.current?.focus();
  }, [replying]);

  const onChangeText = (text: string, isTyped: boolean) => {
    setHasText(text !== '');
    draft.note(text);
    if (text && isTyped) typing.raise();
    follow(isTyped);
  };

  const giveBack = (text: string, complaint: string | undefined) => {
    draft.giveBack(text);
    setTshow(tshow);
    if (replying) onReplyChange(replying);
    if (complaint) showErrorAlert(complaint, i18n.t('Oops'));
  };
  const commandPlace = { rid, tmid: tmid ?? replying?.message.id };

  const send = async (text: string) => {
    if (context && text.startsWith('/')) {
      try {
        if (await runCommand(context, commandPlace, text)) return;
      } catch (error) {
        giveBack(text, errorText(error));
        return;
      }
    }
    const settings = { room, username, server, threadsEnabled };
    try {
      await onSubmit(toOutgoing({ text, tshow, reply: replying, ...settings }));
    } catch (error) {
      logError(error);
      giveBack(text, NOT_STORED);
    }
  };

  // Nothing here waits: the field is free for the next message at once.
  const take = () => {
    const text = input.current?.read() ?? '';
    input.current?.change(() => '');
    input.current?.focus();
    setTshow(false);
    typing.end();
    if (replying && text.trim()) onReplyChange(undefined);
    return text;
  };

  const submit = () => {
    const text = take();
    if (text.trim()) void send(text);
  };

  const { suggestions, onKey, follow } = useSuggestions({
    input,
    context,
    rid,
    onPreview(command, preview) {
      const text = take();
      if (context) {
        runPreview(context, commandPlace, command, preview).catch((error) =>
          giveBack(text, errorText(error)),
        );
      }
    },
  });

  useComposerKeys(input, submit);

  const inThread = Boolean(tmid || (replying?.withMention && threadsEnabled));
  return (
    <>
      <SuggestionStrip {...suggestions} />
      <View
        ref={bar}
        onLayout={onLayout}
        style={[
          styles.composer,
          { backgroundColor: messageboxBackground, borderColor, paddingBottom: space },
        ]}
      >
        {replying && <ReplyingPreview message={replying.message} close={() => onReplyChange(undefined)} />}
        <View style={styles.textArea} testID="messagebox">
          <ComposerInput
            ref={input}
            testID={tmid ? 'messagebox-input-thread' : 'messagebox-input'}
            onChangeText={onChangeText}
            onKey={onKey}
            onSend={submit}
          />
          {hasText && <SendButton onPress={submit} />}
        </View>
        {inThread && <SendToChannel isOn={tshow} onPress={() => setTshow(!tshow)} />}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  composer: { borderTopWidth: 1 },
  textArea: { flexDirection: 'row', alignItems: 'flex-end', paddingHorizontal: 12, paddingVertical: 8 },
});
