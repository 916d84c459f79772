import { useIsFocused } from '@react-navigation/native';
import { type ComponentProps, useEffect, useEffectEvent, useRef, useState } from 'react';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { files } from '@/platform/files';
import type { KeptFile } from '@/platform/files.types';
import type { ShareParams, ShareRoom } from '@/screens/share/types';
import { askToSendInClear } from '@/screens/shared/askToSendInClear';
import { useAppDispatch, useAppSelector } from '@/store';
import { userTyping } from '@/store/actions/room';
import { getUserSelector } from '@/store/selectors';
import { isCurrent, type ServerContext } from '@/sync/context';

import { sendFile } from '../uploads/sendFile';
import { useTakenPhoto } from './attachments/useTakenPhoto';
import { useUploadCheck } from './attachments/useUploadCheck';
import { type ComposedMessage, composeMessage, findCommand, type Reply, runCommand } from './composeMessage';
import { Composer } from './Composer';
import type { ComposerInputHandle } from './ComposerInput.types';
import { findReply } from './drafts';
import { ReplyingPreview } from './ReplyingPreview';
import { SendToChannel } from './SendToChannel';
import { runPreview } from './suggestions';
import { createTypingSignal } from './typingSignal';
import { useDraft } from './useDraft';
import { useSecrecy } from './useSecrecy';

export type MessageBoxProps = {
  rid: string;
  /** Set when the composer writes into a thread. */
  tmid?: string;
  /** For the links of quotes, and to tell where files go. */
  room: ShareRoom;
  context: ServerContext;
  /** The message being answered. */
  replying?: Reply;
  /** The user ended the reply, sent it, or gets it back because it could not be stored. */
  onReplyChange: (reply: Reply | undefined) => void;
  /** Takes a message to be sent. Rejects when it could not even be stored; the text then returns to the field. */
  onSubmit: (message: ComposedMessage) => Promise<unknown>;
};

/** The composer of a room or a thread. What is typed stays with its place, also when that changes. */
export const MessageBox = (props: MessageBoxProps) => (
  <PlaceMessageBox key={JSON.stringify([props.rid, props.tmid])} {...props} />
);

function PlaceMessageBox({ context, rid, tmid, room, replying, onReplyChange, onSubmit }: MessageBoxProps) {
  const dispatch = useAppDispatch();
  const server = useAppSelector((state) => state.server.server);
  const userId = useAppSelector((state) => getUserSelector(state).id);
  const threadsEnabled = useAppSelector((state) => Boolean(state.settings.Threads_enabled));

  const input = useRef<ComposerInputHandle>(null);
  const secrecy = useSecrecy(context, { rid, tmid }, Boolean(room.encrypted));
  // Whose answer a text is, and that it is secret, goes with it.
  const followDraft = async (isWritten: boolean) => {
    await secrecy.load();
    onReplyChange(isWritten ? await findReply(context, { rid, tmid }) : replying);
  };
  const draft = useDraft(input, context, { rid, tmid }, (isWritten) => {
    followDraft(isWritten).catch(logError);
  });
  const [typing] = useState(() => createTypingSignal((isTyping) => dispatch(userTyping(rid, isTyping))));
  useEffect(() => typing.end, [typing]);

  // A covered field would bring up the keyboard.
  const isInFront = useIsFocused();
  const turnToField = useEffectEvent(() => isInFront && input.current?.focus());
  useEffect(() => {
    if (replying) turnToField();
  }, [replying]);

  const replyThread = replying?.withMention && threadsEnabled ? replying.message : undefined;
  const inThread = Boolean(tmid || replyThread);
  // The tick belongs to the answer that it was set for, and ends with it.
  const answer = tmid ?? (replyThread && replying);
  const [ticked, setTicked] = useState<typeof answer>();
  const tshow = inThread && ticked === answer;

  const onChangeText = (text: string, isTyped: boolean) => {
    draft.note(text);
    secrecy.note(text);
    if (text && isTyped) typing.raise();
  };

  const giveBack = (text: string, isSecret: boolean, complaint?: string) => {
    if (isSecret) secrecy.restore();
    draft.giveBack(text);
    setTicked(ticked);
    if (replying) onReplyChange(replying);
    if (complaint) showErrorAlert(complaint, i18n.t('Oops'));
  };
  const commandPlace = { rid, tmid: tmid ?? replying?.message.id };

  /** What was written has left the field. */
  const finish = (text: string) => {
    setTicked(undefined);
    typing.end();
    if (replying && text.trim()) onReplyChange(undefined);
  };

  /** Until the user has decided, the text stands in its field. */
  const agreeToClear = async (text: string) => {
    giveBack(text, true);
    const isAgreed = await askToSendInClear('Command_not_encrypted');
    if (isAgreed) {
      draft.takeAgain(text);
      finish(text);
    }
    return isAgreed;
  };

  /** Under way while it isn't known whether the text before is a command. What follows is not to overtake it. */
  const search = useRef<Promise<unknown>>(undefined);

  const searchCommand = async (text: string, wasSecret: boolean) => {
    const before = search.current;
    const own = (async () => {
      await before?.catch(() => {});
      return findCommand(context, rid, text, wasSecret);
    })();
    search.current = own;
    try {
      return await own;
    } finally {
      if (search.current === own) search.current = undefined;
    }
  };

  const send = async (text: string) => {
    const isSecret = secrecy.take();
    if (search.current || text.startsWith('/')) {
      try {
        const command = await searchCommand(text, isSecret);
        if (command) {
          const agree = () => agreeToClear(text);
          if (!command.isSecret || (await agree()))
            await runCommand(context, commandPlace, text, command, agree);
          return;
        }
      } catch (error) {
        giveBack(text, isSecret, errorText(error));
        return;
      }
    }
    const settings = { room, userId, server, threadsEnabled };
    try {
      const message = composeMessage({ text, tshow, reply: replying, ...settings });
      const submitting = onSubmit({ ...message, ...(isSecret && { isSecret }) });
      // An app that is killed tells nobody, and what was sent would stand here again.
      draft.flush();
      await submitting;
    } catch (error) {
      logError(error);
      giveBack(text, isSecret, i18n.t('Message_not_stored'));
    }
  };

  const submit = (text: string) => {
    finish(text);
    if (text.trim()) void send(text);
  };

  const sendPreview: ComponentProps<typeof Composer>['onPreview'] = (text, command, preview) => {
    finish(text);
    const isSecret = secrecy.take();
    runPreview(context, commandPlace, command, preview).catch((error) =>
      giveBack(text, isSecret, errorText(error)),
    );
  };

  const share = (attachments: KeptFile[]) => {
    // Choosing may outlast the login. Whoever is here by then is not to send the files, nor would anybody else remove them.
    if (!isCurrent(context)) {
      attachments.forEach(({ path }) => files.remove(path).catch(logError));
      return;
    }
    let thread: ShareParams['thread'] = tmid ? { id: tmid } : undefined;
    if (!thread && replyThread) {
      const { id, tmid: head, msg, attachments } = replyThread;
      thread = head ? { id: head } : { id, msg, attachments };
    }
    // The files are the answer. A quote still waits for its text.
    if (replyThread) onReplyChange(undefined);
    const params: ShareParams = { rid, room, thread, attachments };
    NavigationService.navigate('ShareView', params);
  };
  const place = JSON.stringify([server, userId, rid, tmid]);
  useTakenPhoto(place, share);

  const check = useUploadCheck();
  const sendVoice = (recorded: KeptFile, seconds: number) => {
    const [file] = check([recorded]);
    if (file) void sendFile(context, { rid, tmid, file, description: `${seconds}` });
  };

  return (
    <Composer
      input={input}
      testID={tmid ? 'messagebox-input-thread' : 'messagebox-input'}
      context={context}
      rid={rid}
      onChangeText={onChangeText}
      onSend={submit}
      onPreview={sendPreview}
      place={place}
      onChooseFiles={share}
      onRecorded={sendVoice}
      replying={replying}
      above={
        replying && <ReplyingPreview message={replying.message} close={() => onReplyChange(undefined)} />
      }
    >
      {inThread && <SendToChannel isOn={tshow} onPress={() => setTicked(tshow ? undefined : answer)} />}
    </Composer>
  );
}
