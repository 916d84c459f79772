/*
 * Shows the person who invited the user or, where there is none, a form to name one by code. The
 * lookup has three outcomes that choose what is drawn: a person gives the card, null gives the
 * form, and undefined means that there is no answer yet, which leaves the first load or its
 * failure on screen. A code that the server accepts raises a counter in the lookup's key, so the
 * inviter is asked for again and the card can take the form's place.
 */
import { useState } from 'react';
import { Keyboard, StyleSheet, Text, View } from 'react-native';

import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { tellRefusal } from '@/screens/room-info/card/noAccess';
import { PersonCard } from '@/screens/room-info/card/PersonCard';
import { useOpening } from '@/screens/room-info/card/useOpening';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { getContext, type ServerContext } from '@/sync/context';
import { goRoom, type RoomItem } from '@/sync/rooms/goRoom';
import { getRoomSummary } from '@/sync/rooms/lookups';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { REQUEST_FAILED } from './requestFailed';

/**
 * Must give null, not undefined, for a user without an inviter: the view takes null for an answer
 * and undefined for the lack of one.
 */
async function findInviter({ client }: ServerContext) {
  const id = await client.getInviterId();
  return id ? (await client.getUserInfo(id)).user : null;
}

const open = (item: RoomItem) => void goRoom({ item: { ...item, backKey: 'MyInvitorView' } });

/** The person who invited the user; who came by themselves can name one here. */
export function MyInvitorView({ navigation }: ScreenProps<'MyInvitorView'>) {
  // Counts the codes accepted while this screen is open. It is part of the key below, so after the
  // first one the key goes from "inviter 0" to "inviter 1", which makes it a new question.
  const [bindings, setBindings] = useState(0);
  const { answer: inviter, failure, retry } = useAnswer(`inviter ${bindings}`, findInviter);
  // The key is undefined until the inviter is known. The assertion in the callback relies on
  // nothing being asked without a key.
  const groups = useAnswer(inviter?._id, ({ client }) => client.getUserProjectGroups(inviter!._id));
  // Two openings, so that the card's isOpening tells of the conversation alone and not of a group
  // that is being opened.
  const conversation = useOpening(navigation, open);
  const group = useOpening(navigation, open);

  const startConversation = (username: string, name?: string) =>
    conversation.openRoom(async ({ client }) => {
      // The room's id comes from the server's answer, so this call has to finish before there is
      // anything to open.
      const { room } = await client.createDirectMessage(username);
      return { rid: room.rid, t: 'd', name: username, fname: name };
    }, tellRefusal);

  return (
    <ThemedSafeAreaView testID="invite_friend-view">
      <ThemedStatusBar />
      {inviter ? (
        <PersonCard
          userId={inviter._id}
          username={inviter.username}
          name={inviter.name}
          customFields={inviter.customFields}
          onMessage={inviter.username ? () => startConversation(inviter.username!, inviter.name) : undefined}
          isOpening={conversation.isOpening}
          groups={groups.answer}
          onGroupPress={(id) => group.openRoom((context) => getRoomSummary(context, id), tellRefusal)}
          failure={groups.failure}
          onRetry={groups.retry}
        />
      ) : inviter === null ? (
        <InviteCodeForm onBound={() => setBindings((count) => count + 1)} />
      ) : (
        <FirstLoad failure={failure} onRetry={retry} />
      )}
    </ThemedSafeAreaView>
  );
}

function InviteCodeForm({ onBound }: { onBound: () => void }) {
  const { titleText } = useColors();
  const [code, setCode] = useState('');
  const [isSaving, setSaving] = useState(false);
  const [isRefused, setRefused] = useState(false);

  const submit = async () => {
    Keyboard.dismiss();
    const context = getContext();
    // The keyboard's submit key leads here too, past the disabled button, so an empty code and a
    // submission under way are turned away again.
    if (!context || !code || isSaving) return;
    setSaving(true);
    try {
      // A falsy answer means that the code was refused: the field is marked and no alert is shown.
      // An error that is thrown gets the alert instead and leaves the mark as it was.
      if (!(await context.client.bindInviter(code))) return setRefused(true);
      AppEventEmitter.emit('INVITER_NAMED');
      onBound();
    } catch (error) {
      logError(error);
      showErrorAlert(REQUEST_FAILED.message, REQUEST_FAILED.title);
    } finally {
      setSaving(false);
    }
  };

  return (
    <View style={styles.form}>
      <Text style={[sharedStyles.textRegular, styles.none, { color: titleText }]}>您还没有邀请人</Text>
      <FormTextInput
        placeholder="请输入邀请码"
        value={code}
        onChangeText={(text) => {
          // The mark belongs to the code that was sent, so the first change to the text removes
          // it.
          setCode(text);
          setRefused(false);
        }}
        onSubmitEditing={submit}
        error={{ error: isRefused }}
        aria-invalid={isRefused}
        containerStyle={styles.wide}
        testID="invitor-view-company"
      />
      <Button
        title="提交"
        onPress={submit}
        disabled={!code}
        loading={isSaving}
        style={[styles.wide, styles.button, !code && styles.waiting]}
        testID="invitor-view-submit"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { alignItems: 'center', paddingTop: 64, paddingHorizontal: 15, gap: 12 },
  none: { fontSize: 16, lineHeight: 24 },
  wide: { width: 250 },
  button: { minHeight: 50 },
  waiting: { opacity: 0.6 },
});
