/*
 * Collects the name and settings of a new channel or team in local state, while the invited users
 * come from the store's selectedUsers. The Create button in the header appears once the name is
 * more than blanks; it calls submit, which gathers everything into one object, keeps it and
 * dispatches it. The same object is then looked for in the createChannel state to show the loading
 * modal and to block a second request. The route's isTeam picks the wording and decides whether
 * the read-only and broadcast switches are shown.
 */
import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { pushPositiveEvent } from '@/lib/review';
import type { ScreenProps } from '@/navigation/types';
import { UserItem } from '@/screens/shared/UserItem';
import { useAppDispatch, useAppSelector } from '@/store';
import { createChannelRequest } from '@/store/actions/createChannel';
import { removeUser } from '@/store/actions/selectedUsers';
import type { NewChannel } from '@/store/types';
import { useColors } from '@/theme';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { LoadingModal } from '@/ui/LoadingModal';
import { sharedStyles } from '@/ui/sharedStyles';
import { Switch } from '@/ui/Switch';

/**
 * Text keys, looked up first by isTeam and then by isPrivate, so both tables need the same two
 * entries: a private team reads Private_Team.
 */
const TEAM_KINDS = { open: 'Open_Team', private: 'Private_Team' } as const;
const CHANNEL_KINDS = { open: 'Open_Channel', private: 'Private_Channel' } as const;

type ChoiceProps = {
  id: string;
  /** Says what the switch's present position means. */
  label: TextKey;
  value: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
};

/**
 * One labelled switch with a line under it. It holds no value itself: the parent passes `value`
 * and must store what `onChange` reports. `disabled` goes to the row and the switch alike.
 */
function Choice({ id, label, value, onChange, disabled }: ChoiceProps) {
  return (
    <>
      <List.Item
        title={label}
        disabled={disabled}
        control={() => (
          <Switch
            value={value}
            onValueChange={onChange}
            disabled={disabled}
            accessibilityLabel={i18n.t(label)}
            testID={`create-channel-${id}`}
          />
        )}
      />
      <List.Separator />
    </>
  );
}

/** Names a new channel or team, and says who may do what in it. */
export function CreateChannelView({ navigation, route }: ScreenProps<'CreateChannelView'>) {
  const { isTeam = false, teamId } = route.params ?? {};
  const { auxiliaryBackground, backgroundColor, titleText, infoText } = useColors();
  const kinds = isTeam ? TEAM_KINDS : CHANNEL_KINDS;
  const dispatch = useAppDispatch();
  const { users } = useAppSelector((state) => state.selectedUsers);
  // The last object sent from this screen; it identifies the request in the store.
  const [request, setRequest] = useState<NewChannel>();
  // Compared by reference, so a request begun elsewhere, even with equal fields, does not put this
  // screen into its loading state.
  const isCreating = useAppSelector(
    ({ createChannel }) => createChannel.isFetching && createChannel.request === request,
  );
  const canEncrypt = useAppSelector((state) => state.encryption.enabled);
  const [name, setName] = useState('');
  const [isPrivate, setPrivate] = useState(false);
  const [encrypted, setEncrypted] = useState(false);
  // A channel begins as a place where its owners announce.
  const [readOnly, setReadOnly] = useState(!isTeam);
  // The switches for this and readOnly exist for teams only, so a channel is always sent with both
  // true, whereas a team starts with both false.
  const [broadcast, setBroadcast] = useState(!isTeam);

  // The header keeps the handler from when its options were last set; an effect event still reads
  // the latest name, users and choices when pressed.
  const submit = useEffectEvent(() => {
    if (isCreating) return;
    const names = users.map((user) => user.name);
    // `type` carries a boolean here: true stands for private.
    const choices = { type: isPrivate, readOnly, broadcast, encrypted };
    const data = { name, users: names, ...choices, isTeam, teamId };
    // The object kept must be the very one dispatched, or isCreating would never match.
    setRequest(data);
    dispatch(createChannelRequest(data));
    pushPositiveEvent();
  });

  // Only the change between blank and not blank matters to the header, so typing further letters
  // does not set its options again.
  const isNamed = name.trim() !== '';
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () =>
        isNamed && (
          <HeaderButton.Container>
            <HeaderButton.Item
              title={i18n.t('Create')}
              onPress={() => submit()}
              testID="create-channel-submit"
            />
          </HeaderButton.Container>
        ),
    });
  }, [navigation, isNamed]);

  return (
    <FormScreenContainer
      backgroundColor={auxiliaryBackground}
      contentContainerStyle={styles.content}
      testID="create-channel-view"
    >
      <View style={styles.name}>
        <FormTextInput
          autoFocus
          placeholder={i18n.t(isTeam ? 'Team_Name' : 'Channel_Name')}
          value={name}
          onChangeText={setName}
          returnKeyType="done"
          testID="create-channel-name"
        />
      </View>
      <List.Separator />
      <Choice
        id="type"
        label={isPrivate ? kinds.private : kinds.open}
        value={isPrivate}
        onChange={(value) => {
          logEvent(events.CR_TOGGLE_TYPE);
          setPrivate(value);
          // Only what is private can be.
          if (!value) setEncrypted(false);
        }}
      />
      {isTeam && (
        <Choice
          id="readonly"
          label={readOnly ? 'Read_Only_Team' : 'Read_Write_Team'}
          value={readOnly}
          disabled={broadcast}
          onChange={(value) => {
            logEvent(events.CR_TOGGLE_READ_ONLY);
            setReadOnly(value);
          }}
        />
      )}
      {canEncrypt && (
        <Choice
          id="encrypted"
          label="Encrypted"
          value={encrypted}
          disabled={!isPrivate}
          onChange={(value) => {
            logEvent(events.CR_TOGGLE_ENCRYPTED);
            setEncrypted(value);
          }}
        />
      )}
      {isTeam && (
        <Choice
          id="broadcast"
          label={broadcast ? 'Broadcast_Team' : 'Not_Broadcast_Team'}
          value={broadcast}
          onChange={(value) => {
            logEvent(events.CR_TOGGLE_BROADCAST);
            setBroadcast(value);
            // Broadcasting implies read-only. Turning it off again leaves readOnly true but frees
            // its switch: from both off, broadcast on gives both on, and broadcast off then leaves
            // read-only on by itself.
            if (value) setReadOnly(true);
          }}
        />
      )}
      <View style={styles.invited}>
        <Text accessibilityRole="header" style={[sharedStyles.textMedium, styles.text, { color: titleText }]}>
          {i18n.t('Invite')}
        </Text>
        <Text style={[sharedStyles.textRegular, styles.text, { color: infoText }]}>
          {users.length === 1 ? i18n.t('1_user') : i18n.t('N_users', { n: users.length })}
        </Text>
      </View>
      {users.map((user) => (
        <View key={user.name} style={{ backgroundColor }}>
          <List.Separator />
          <UserItem
            name={user.fname || user.name}
            username={user.name}
            isChosen
            onPress={() => {
              // The choice of users lives in the store, so this takes the person out of
              // selectedUsers and not merely from this form.
              logEvent(events.CR_REMOVE_USER);
              dispatch(removeUser(user));
            }}
            testID={`create-channel-view-item-${user.name}`}
          />
        </View>
      ))}
      {users.length > 0 && <List.Separator />}
      <LoadingModal visible={isCreating} />
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  content: { minHeight: '100%', paddingBottom: 30 },
  name: { paddingHorizontal: 12, paddingTop: 6, paddingBottom: 16 },
  invited: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    paddingTop: 24,
    paddingBottom: 8,
  },
  text: { fontSize: 16 },
});
