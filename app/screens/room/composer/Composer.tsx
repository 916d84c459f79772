import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { CommandPreviewItem } from '@/client/operations/slashCommands';
import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import { useAppSelector } from '@/store';
import type { ServerContext } from '@/sync/context';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';

import { AttachmentMenu } from './attachments/AttachmentMenu';
import type { Reply } from './composeMessage';
import { ComposerInput } from './ComposerInput';
import type { ComposerInputHandle } from './ComposerInput.types';
import { EmojiKeyboard } from './emojis/EmojiKeyboard';
import { hasKeyboard } from './hasKeyboard';
import { ImageButton } from './ImageButton';
import { SendButton } from './SendButton';
import { findTrigger, type Previews, SuggestionStrip, useSuggestions } from './suggestions';
import { useBackPress } from './useBackPress';
import { useBottomSpace } from './useBottomSpace';
import { useComposerKeys } from './useComposerKeys';
import { HoldToTalk } from './voice/HoldToTalk';

/** In a narrower window, as on a phone whose browser shows all twice as large, the buttons would leave the field nothing. */
const ROOM_FOR_ROW = 280;

type Props = {
  input: RefObject<ComposerInputHandle | null>;
  testID: string;
  context: ServerContext | undefined;
  /** The room that is written to. Without one no commands are offered, for there is none to run them in. */
  rid?: string;
  onChangeText?: (text: string, isTyped: boolean) => void;
  /** Takes what was written, which has left the field; it may be blank. */
  onSend: (text: string) => void;
  /** Given while files wait to be sent: the button then sends these, and the text stays for the next press. */
  onSendFiles?: () => void;
  /** Takes what was written, and what a command would send in its place. */
  onPreview?: (text: string, command: Previews, preview: CommandPreviewItem) => void;
  /** Names where the files go, also after a restart. */
  place?: string;
  onChooseFiles: (files: KeptFile[]) => void;
  onRecorded: (file: KeptFile, seconds: number) => void;
  replying?: Reply;
  /** Shows what is answered. */
  above?: ReactNode;
  /** Stands between the field and the panels. */
  children?: ReactNode;
};

/** Where a message is written, spoken or chosen. What becomes of it is its owner's. */
export function Composer({
  input,
  testID,
  context,
  rid,
  onChangeText,
  onSend,
  onSendFiles,
  onPreview,
  place = '',
  onChooseFiles,
  onRecorded,
  replying,
  above,
  children,
}: Props) {
  const { messageboxBackground, borderColor } = useColors();
  const isNarrow = useDimensions().width < ROOM_FOR_ROW;
  const canRecord = useAppSelector((state) => Boolean(state.settings.Message_AudioRecorderEnabled));
  const { bar, onLayout, space, keyboardSpace, awaitKeyboard } = useBottomSpace();
  const [hasText, setHasText] = useState(false);
  const [panel, setPanel] = useState<'emojis' | 'files'>();
  const [isVoiceMode, setVoiceMode] = useState(false);

  const turnToText = () => {
    if (panel !== 'emojis') return;
    setPanel(undefined);
    awaitKeyboard();
  };

  const change = (text: string, isTyped: boolean) => {
    setHasText(text !== '');
    onChangeText?.(text, isTyped);
    follow(isTyped);
    // What is offered for a name needs the room.
    if (isTyped && panel === 'emojis' && findTrigger(input.current!.readWritten())) setPanel(undefined);
  };

  // Nothing here waits: the field is free for the next message at once.
  const take = () => {
    const text = input.current?.read() ?? '';
    input.current?.change(() => '');
    input.current?.focus();
    setPanel(undefined);
    return text;
  };

  const submit = () => {
    if (onSendFiles) onSendFiles();
    else onSend(take());
  };

  const { suggestions, onKey, follow } = useSuggestions({
    input,
    context,
    rid,
    onPreview: (command, preview) => onPreview?.(take(), command, preview),
  });

  const isVoice = isVoiceMode && canRecord;
  const hasFiles = Boolean(onSendFiles);
  const showSend = hasFiles || (hasText && !isVoice);
  // Files that wait can still be changed for others.
  const showAdd = hasFiles || !showSend;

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

  const isPanelShown = panel === 'emojis' || (panel === 'files' && showAdd);
  useBackPress(isPanelShown, () => setPanel(undefined));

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
  }, [input, isVoice]);

  // Whoever chooses a message to answer wants to write. One that comes back by itself is not to end a recording.
  const [begun, setBegun] = useState<Reply>();
  if (replying?.isNew && replying !== begun) {
    setBegun(replying);
    setVoiceMode(false);
  }

  useComposerKeys(input, { submit, toggleFiles });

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
        {above}
        <View style={[styles.textArea, isNarrow && styles.twoRows]} testID="messagebox">
          {canRecord && (
            <ImageButton
              icon={isVoice ? 'keyboard' : 'microphone'}
              label={i18n.t(isVoice ? 'Keyboard' : 'Voice_input')}
              onPress={toggleVoice}
              testID="messagebox-toggle-record"
            />
          )}
          <View style={[styles.field, isNarrow && styles.ownRow, isVoice && styles.hidden]}>
            <ComposerInput
              ref={input}
              testID={testID}
              onChangeText={change}
              onKey={onKey}
              onTurnTo={turnToText}
              onSend={submit}
            />
          </View>
          {isVoice && <HoldToTalk onRecorded={onRecorded} />}
          <ImageButton
            icon="emoji"
            size={26}
            label={i18n.t(panel === 'emojis' ? 'Close_emoji_selector' : 'Open_emoji_selector')}
            onPress={toggleEmojis}
            isExpanded={panel === 'emojis'}
            disabled={isVoice}
            testID="messagebox-toggle-emoji"
          />
          {showAdd && (
            <ImageButton
              icon="add"
              label={i18n.t('Attachments')}
              onPress={toggleFiles}
              isExpanded={panel === 'files'}
              disabled={isVoice}
              testID="messagebox-actions"
            />
          )}
          {showSend && <SendButton onPress={submit} />}
        </View>
        {children}
        {panel === 'files' && showAdd && (
          <AttachmentMenu place={place} onClose={() => setPanel(undefined)} onChoose={onChooseFiles} />
        )}
        {panel === 'emojis' && <EmojiKeyboard input={input} height={Math.max(space, keyboardSpace)} />}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  // Long texts on a small phone leave less room than a keyboard takes.
  composer: { borderTopWidth: 1, flexShrink: 1 },
  textArea: {
    minHeight: 56,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    paddingHorizontal: 8,
    paddingVertical: 8,
  },
  // Where that is more than there is room for, the buttons beside it stay in reach.
  field: { flex: 1, maxHeight: '100%', flexDirection: 'row', marginHorizontal: 4 },
  twoRows: { flexWrap: 'wrap', justifyContent: 'flex-end' },
  ownRow: { minWidth: '70%' },
  hidden: { display: 'none' },
});
