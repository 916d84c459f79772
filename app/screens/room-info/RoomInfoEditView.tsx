/*
 * Edits a stored room's settings in a form and offers to delete the room. The outer view waits for
 * the stored record and only then mounts Form, which takes its values, its saving and its name
 * error from useRoomForm. Every field and switch writes to that form through change, and submit
 * hands it over with save, so nothing typed here is sent before that. Permissions, the server's
 * version and the kind of room decide which controls are shown and which are disabled. Deleting is
 * separate from the form and starts from its own button.
 */
import { useRef, useState } from 'react';
import {
  Keyboard,
  KeyboardAvoidingView,
  ScrollView,
  StyleSheet,
  Text,
  type TextInput,
  View,
} from 'react-native';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import * as List from '@/ui/List';
import { LoadingModal } from '@/ui/LoadingModal';
import { MultiSelect } from '@/ui/MultiSelect';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { useOnePress } from '@/ui/useOnePress';

import { askToDeleteRoom, askToDeleteTeam } from './edit/askToDelete';
import { EditedAvatar } from './edit/EditedAvatar';
import { MessageTypeValues } from './edit/MessageTypeValues';
import { SwitchContainer } from './edit/SwitchContainer';
import { useRoomForm } from './edit/useRoomForm';
import { usePermissions, useStoredRoom } from './storedRoom';

/** Changes the settings of a channel, a group or a team, or deletes it. */
export function RoomInfoEditView({ route }: ScreenProps<'RoomInfoEditView'>) {
  const { backgroundColor } = useColors();
  const { room } = useStoredRoom(route.params.rid);
  return (
    <ThemedSafeAreaView testID="room-info-edit-view" style={{ backgroundColor }}>
      <ThemedStatusBar />
      {room ? <Form room={room} /> : null}
    </ThemedSafeAreaView>
  );
}

/**
 * Reads two sources side by side: room is what is stored, form is what the user has made of it.
 * Values shown in the controls come from the form, while fixed traits such as teamMain and
 * broadcast come from the room.
 */
function Form({ room }: { room: SubscriptionRecord }) {
  const colors = useColors();
  const version = useAppSelector((state) => state.server.version);
  const canEncrypt = useAppSelector((state) => state.encryption.enabled);
  const isAllowed = usePermissions(room);
  const { form, change, picture, setPicture, nameError, isChanged, isSaving, save } = useRoomForm(room);
  // Remembers that the switch for system messages was turned on while no type has been chosen yet.
  // The form can't tell this, as its list is empty in both cases.
  const [isChoosingTypes, setChoosingTypes] = useState(false);
  // The four refs let Enter lead from one field to the next: name, description, topic,
  // announcement, password. A field put between them has to be linked on both sides.
  const description = useRef<TextInput>(null);
  const topic = useRef<TextInput>(null);
  const announcement = useRef<TextInput>(null);
  const password = useRef<TextInput>(null);

  const { rid, t, name, teamMain, broadcast } = room;
  // The comparison is strict: asked for '3.6.0', it is true on 3.5.9 and false on 3.6.0 itself.
  // Changing the picture needs at least 3.6.0, and hiding system messages at least 3.0.0.
  const isOlderThan = (wanted: string) => compareServerVersion(version, wanted, methods.lowerThan);
  // Either is enough: types that were already hidden when the form opened turn the switch on
  // without a press.
  const hidesTypes = isChoosingTypes || form.hiddenTypes.length > 0;
  // The team is tested first, because its main room has a type of its own and would otherwise be
  // judged by the permission for a group or a channel.
  const canDelete = isAllowed(teamMain ? 'delete-team' : t === 'p' ? 'delete-p' : 'delete-c');
  // The question for a team also gets the name as it stands in the form, which may differ from the
  // stored one.
  const askToDelete = useOnePress(
    () => (teamMain ? void askToDeleteTeam(room, form.name) : askToDeleteRoom(room)),
    1000,
  );
  // Shared by the save button and by Enter in the password field. The keyboard goes first, so that
  // it does not cover what saving brings up.
  const submit = () => {
    Keyboard.dismiss();
    void save();
  };

  return (
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={128} style={sharedStyles.container}>
      <ScrollView
        contentContainerStyle={sharedStyles.containerScrollView}
        testID="room-info-edit-view-list"
        {...scrollPersistTaps}
      >
        <EditedAvatar
          room={{ rid, t, name }}
          picture={picture}
          onChange={isOlderThan('3.6.0') ? undefined : setPicture}
        />
        <View style={styles.fields}>
          <FormTextInput
            label={i18n.t('Name')}
            value={form.name}
            onChangeText={(text) => change('name', text)}
            onSubmitEditing={() => description.current?.focus()}
            error={nameError}
            returnKeyType="next"
            testID="room-info-edit-view-name"
          />
          <FormTextInput
            label={i18n.t('Description')}
            value={form.description}
            onChangeText={(text) => change('description', text)}
            onSubmitEditing={() => topic.current?.focus()}
            inputRef={description}
            returnKeyType="next"
            testID="room-info-edit-view-description"
            {...severalLines}
          />
          <FormTextInput
            label={i18n.t('Topic')}
            value={form.topic}
            onChangeText={(text) => change('topic', text)}
            onSubmitEditing={() => announcement.current?.focus()}
            inputRef={topic}
            returnKeyType="next"
            testID="room-info-edit-view-topic"
          />
          <FormTextInput
            label={i18n.t('Announcement')}
            value={form.announcement}
            onChangeText={(text) => change('announcement', text)}
            onSubmitEditing={() => password.current?.focus()}
            inputRef={announcement}
            returnKeyType="next"
            testID="room-info-edit-view-announcement"
            {...severalLines}
          />
          <FormTextInput
            label="进群密码"
            value={form.joinCode}
            // Whatever is typed takes the place of the old code, which only its dots stand for.
            onChangeText={(text) => change('joinCode', text.replaceAll('•', ''))}
            onSubmitEditing={submit}
            inputRef={password}
            secureTextEntry
            testID="room-info-edit-view-password"
          />
        </View>
        <SwitchContainer
          value={form.isPrivate}
          onValueChange={(value) => {
            logEvent(events.RI_EDIT_TOGGLE_ROOM_TYPE);
            // One press can change two values: with isPrivate and encrypted both true, turning
            // this off makes both false. The second change must therefore build on the first and
            // not on the form of this render. Turning it on again does not bring encryption back.
            change('isPrivate', value);
            // What everybody can open holds no secrets.
            if (!value && form.encrypted) change('encrypted', false);
          }}
          off={['Public', teamMain ? 'Everyone_can_access_this_team' : 'Everyone_can_access_this_channel']}
          on={[
            'Private',
            teamMain
              ? 'Just_invited_people_can_access_this_team'
              : 'Just_invited_people_can_access_this_channel',
          ]}
          testID="room-info-edit-view-t"
        />
        <SwitchContainer
          value={form.ro}
          onValueChange={(value) => {
            logEvent(events.RI_EDIT_TOGGLE_READ_ONLY);
            // This also decides whether the switch for reactions is shown, since that one has a
            // meaning only in a read-only room. Hiding it leaves reactWhenReadOnly in the form as
            // it was. In a broadcast room this switch is disabled whatever the permission says.
            change('ro', value);
          }}
          disabled={!isAllowed('set-readonly') || Boolean(broadcast)}
          off={[
            'Collaborative',
            teamMain
              ? 'All_users_in_the_team_can_write_new_messages'
              : 'All_users_in_the_channel_can_write_new_messages',
          ]}
          on={['Read_Only', 'Only_authorized_users_can_write_new_messages']}
          testID="room-info-edit-view-ro"
        />
        {form.ro && !broadcast ? (
          <SwitchContainer
            value={form.reactWhenReadOnly}
            onValueChange={(value) => {
              logEvent(events.RI_EDIT_TOGGLE_REACTIONS);
              // Without the permission the switch is disabled but still shown, so the user can see
              // how the room is set.
              change('reactWhenReadOnly', value);
            }}
            disabled={!isAllowed('set-react-when-readonly')}
            off={['No_Reactions', 'Reactions_are_disabled']}
            on={['Allow_Reactions', 'Reactions_are_enabled']}
            testID="room-info-edit-view-react-when-ro"
          />
        ) : null}
        {broadcast ? (
          <>
            <Text style={[sharedStyles.textRegular, styles.broadcast, { color: colors.titleText }]}>
              {i18n.t('Broadcast_Channel')}
            </Text>
            <List.Separator />
          </>
        ) : null}
        {isOlderThan('3.0.0') ? null : (
          <SwitchContainer
            value={hidesTypes}
            onValueChange={(value) => {
              logEvent(events.RI_EDIT_TOGGLE_SYSTEM_MSG);
              // Turning the switch on changes only this state and opens the list; the form stays
              // untouched until a type is chosen.
              setChoosingTypes(value);
              // Turning it off has to clear the list as well. With one type left in hiddenTypes,
              // hidesTypes would stay true and the switch would not go off.
              if (!value) change('hiddenTypes', []);
            }}
            off={['Hide_System_Messages', 'Uses_server_configuration']}
            on={['Hide_System_Messages', 'Overwrites_the_server_configuration_and_use_room_config']}
            testID="room-info-edit-switch-system-messages"
          >
            {hidesTypes ? (
              <View style={styles.types}>
                <MultiSelect
                  options={MessageTypeValues.map(({ value, text }) => ({
                    value,
                    label: i18n.t('Hide_type_messages', { type: i18n.t(text) }),
                  }))}
                  value={form.hiddenTypes}
                  onChange={(types) => {
                    // The list stays open when its last type is taken away.
                    setChoosingTypes(true);
                    // The cast relies on multiselect below, with which the selection is handled as
                    // a list and not as a single value.
                    change('hiddenTypes', types as string[]);
                  }}
                  placeholder={i18n.t('Hide_System_Messages')}
                  multiselect
                  inForm
                />
              </View>
            ) : null}
          </SwitchContainer>
        )}
        {canEncrypt || room.encrypted ? (
          <SwitchContainer
            value={form.encrypted}
            onValueChange={(value) => {
              logEvent(events.RI_EDIT_TOGGLE_ENCRYPTED);
              // Whether this switch appears depends on the stored room, not on the form. If it
              // went by form.encrypted, a user without encryption enabled would see it vanish on
              // turning it off, before saving. It is disabled while the form says public, which
              // keeps the rule of the privacy switch from being undone here.
              change('encrypted', value);
            }}
            disabled={!form.isPrivate}
            off={['Encrypted', 'End_to_end_encrypted_room']}
            on={['Encrypted', 'End_to_end_encrypted_room']}
            testID="room-info-edit-switch-encrypted"
          />
        ) : null}
        <Button
          title={i18n.t('SAVE')}
          onPress={submit}
          disabled={!isChanged}
          style={styles.save}
          testID="room-info-edit-view-submit"
        />
        <Button
          title={i18n.t('DELETE')}
          onPress={askToDelete}
          disabled={!canDelete}
          color={colors.dangerColor}
          backgroundColor="transparent"
          style={[styles.delete, { borderColor: colors.dangerColor }]}
          testID="room-info-edit-view-delete"
        />
      </ScrollView>
      <LoadingModal visible={isSaving} />
    </KeyboardAvoidingView>
  );
}

/**
 * A field of several lines has a fixed height of 64: two lines of 20 and the padding of 10 above
 * and below take 60 of it, and longer text scrolls inside. The object for such fields reads
 * styles.lines when the module loads, so it has to stay below this one.
 */
const styles = StyleSheet.create({
  fields: { marginTop: 10, marginBottom: 20 },
  lines: { height: 64, paddingVertical: 10, lineHeight: 20, textAlignVertical: 'top' },
  broadcast: { fontSize: 16, textAlign: 'center', paddingVertical: 16 },
  types: { paddingBottom: 16 },
  save: { marginTop: 24 },
  delete: { borderWidth: 1 },
});

/** A field whose text may have several lines; Enter still leads on. */
const severalLines = {
  multiline: true,
  submitBehavior: 'submit',
  blurOnSubmit: true,
  inputStyle: styles.lines,
} as const;
