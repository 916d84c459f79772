import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { events, logError, logEvent } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import type { ShareParams, ShareRoom } from '@/screens/share/types';
import { NavigationService } from '@/navigation/NavigationService';
import { useAppDispatch, useAppSelector } from '@/store';
import { userTyping } from '@/store/actions/room';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { getContext } from '@/sync/context';

import { sendFile } from '../uploads/sendFile';
import { AttachmentMenu } from './attachments/AttachmentMenu';
import { useUploadCheck } from './attachments/useUploadCheck';
import { ComposerInput } from './ComposerInput';
import type { ComposerInputHandle } from './ComposerInput.types';
import { EmojiKeyboard } from './emojis/EmojiKeyboard';
import { hasKeyboard } from './hasKeyboard';
import { ImageButton } from './ImageButton';
import { type Outgoing, type Reply, runCommand, toOutgoing } from './outgoing';
import { ReplyingPreview } from './ReplyingPreview';
import { SendButton } from './SendButton';
import { SendToChannel } from './SendToChannel';
import { findTrigger, runPreview, SuggestionStrip, useSuggestions } from './suggestions';
import { createTypingSignal } from './typingSignal';
import { useBackPress } from './useBackPress';
import { useBottomSpace } from './useBottomSpace';
import { useComposerKeys } from './useComposerKeys';
import { useDraft } from './useDraft';
import { HoldToTalk } from './voice/HoldToTalk';

export type MessageBoxProps = {
  rid: string;
  /** Set when the composer writes into a thread. */
  tmid?: string;
  /** For the links of quotes, and to tell where files go. */
  room: ShareRoom;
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

function PlaceMessageBox({ rid, tmid, room, replying, onReplyChange, onSubmit }: MessageBoxProps) {
  const { messageboxBackground, borderColor } = useColors();
  const dispatch = useAppDispatch();
  const server = useAppSelector((state) => state.server.server);
  const username = useAppSelector((state) => getUserSelector(state).username);
  const threadsEnabled = useAppSelector((state) => Boolean(state.settings.Threads_enabled));
  const canRecord = useAppSelector((state) => Boolean(state.settings.Message_AudioRecorderEnabled));
  const { bar, onLayout, space, keyboardSpace, awaitKeyboard } = useBottomSpace();

  const input = useRef<ComposerInputHandle>(null);
  const [hasText, setHasText] = useState(false);
  const [tshow, setTshow] = useState(false);
  const [panel, setPanel] = useState<'emojis' | 'files'>();
  const [isVoiceMode, setVoiceMode] = useState(false);
  const [context] = useState(getContext);
  const draft = useDraft(input, context, rid, tmid);
  const [typing] = useState(() => createTypingSignal((isTyping) => dispatch(userTyping(rid, isTyping))));
  useEffect(() => typing.end, [typing]);

  useEffect(() => {
    if (replying) input.current?.focus();
  }, [replying]);

  const turnToText = () => {
    if (panel !== 'emojis') return;
    setPanel(undefined);
    awaitKeyboard();
  };

  const onChangeText = (text: string, isTyped: boolean) => {
    setHasText(text !== '');
    draft.note(text);
    if (text && isTyped) typing.raise();
    follow(isTyped);
    // What is offered for a name needs the room.
    if (isTyped && panel === 'emojis' && findTrigger(input.current!.readWritten())) setPanel(undefined);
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
      giveBack(text, i18n.t('Message_not_stored'));
    }
  };

  // Nothing here waits: the field is free for the next message at once.
  const take = () => {
    const text = input.current?.read() ?? '';
    input.current?.change(() => '');
    input.current?.focus();
    setPanel(undefined);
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

  const isVoice = isVoiceMode && canRecord;
  const showSend = hasText && !isVoice;

  const toggleFiles = () => {
    if (isVoice) return;
    logEvent(events.ROOM_SHOW_BOX_ACTIONS);
    if (panel !== 'files') input.current?.blur();
    setPanel(panel === 'files' ? undefined : 'files');
  };

  const toggleEmojis = () => {
    if (panel === 'emojis') {
      turnToText();
      input.current?.focus();
      return;
    }
    logEvent(events.ROOM_OPEN_EMOJI);
    // Beside a keyboard of its own the user can go on typing.
    if (hasKeyboard) input.current?.focus();
    else input.current?.blur();
    setPanel('emojis');
  };

  const isPanelShown = panel === 'emojis' || (panel === 'files' && !showSend);
  const closePanel = () => {
    if (isPanelShown) setPanel(undefined);
    return isPanelShown;
  };
  useBackPress(isPanelShown, closePanel);

  const toggleVoice = () => {
    setPanel(undefined);
    setVoiceMode(!isVoice);
    if (isVoice) returnToField.current = true;
    else input.current?.blur();
  };
  // The field can't take the focus before it is shown again.
  const returnToField = useRef(false);
  useEffect(() => {
    if (isVoice || !returnToField.current) return;
    returnToField.current = false;
    input.current?.focus();
  }, [isVoice]);

  useComposerKeys(input, { submit, toggleFiles });

  const replyThread = replying?.withMention && threadsEnabled ? replying.message : undefined;
  const inThread = Boolean(tmid || replyThread);

  const share = (attachments: KeptFile[]) => {
    let thread: ShareParams['thread'] = tmid ? { id: tmid } : undefined;
    if (!thread && replyThread) {
      const { id, tmid: head, msg, attachments } = replyThread;
      thread = head ? { id: head } : { id, msg, attachments };
      onReplyChange(undefined);
    }
    const params: ShareParams = { rid, room, thread, attachments };
    NavigationService.navigate('ShareView', params);
  };

  const check = useUploadCheck();
  const sendVoice = (recorded: KeptFile, seconds: number) => {
    const [file] = check([recorded]);
    if (file && context) void sendFile(context, { rid, tmid, file, description: `${seconds}` });
  };

  return (
    <>
      <SuggestionStrip {...suggestions} />
      <View
        ref={bar}
        onLayout={onLayout}
        style={[
          styles.composer,
          {
            backgroundColor: messageboxBackground,
            borderColor,
            paddingBottom: panel === 'emojis' ? 0 : space,
          },
        ]}
      >
        {replying && <ReplyingPreview message={replying.message} close={() => onReplyChange(undefined)} />}
        <View style={styles.textArea} testID="messagebox">
          {canRecord && (
            <ImageButton
              icon={isVoice ? 'keyboard' : 'microphone'}
              label={i18n.t(isVoice ? 'Keyboard' : 'Voice_input')}
              onPress={toggleVoice}
              testID="messagebox-toggle-record"
            />
          )}
          <View style={[styles.field, isVoice && styles.hidden]}>
            <ComposerInput
              ref={input}
              testID={tmid ? 'messagebox-input-thread' : 'messagebox-input'}
              onChangeText={onChangeText}
              onKey={(key) => onKey(key) || (key === 'Escape' && closePanel())}
              onTurnTo={turnToText}
              onSend={submit}
            />
          </View>
          {isVoice && <HoldToTalk onRecorded={sendVoice} />}
          <ImageButton
            icon="emoji"
            label={i18n.t(panel === 'emojis' ? 'Close_emoji_selector' : 'Open_emoji_selector')}
            onPress={toggleEmojis}
            isExpanded={panel === 'emojis'}
            disabled={isVoice}
            testID="messagebox-toggle-emoji"
          />
          {showSend ? (
            <SendButton onPress={submit} />
          ) : (
            <ImageButton
              icon="add"
              label={i18n.t('Attachments')}
              onPress={toggleFiles}
              isExpanded={panel === 'files'}
              disabled={isVoice}
              testID="messagebox-actions"
            />
          )}
        </View>
        {inThread && <SendToChannel isOn={tshow} onPress={() => setTshow(!tshow)} />}
        {panel === 'files' && !showSend && (
          <AttachmentMenu onClose={() => setPanel(undefined)} onChoose={share} />
        )}
        {panel === 'emojis' && <EmojiKeyboard input={input} height={Math.max(space, keyboardSpace)} />}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  // Long texts on a small phone leave less room than a keyboard takes.
  composer: { borderTopWidth: 1, flexShrink: 1 },
  textArea: { flexDirection: 'row', alignItems: 'flex-end', paddingHorizontal: 8, paddingVertical: 8 },
  field: { flex: 1, flexDirection: 'row', marginHorizontal: 4 },
  hidden: { display: 'none' },
});
