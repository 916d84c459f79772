/*
 * Gathers a parent room, a name, people and, where possible, an encryption choice, and dispatches
 * them as one request. The parent and a message may arrive as route params; a given parent cannot
 * be changed here. The header's Create button appears once a parent and a non-blank name are there
 * and calls submit, which remembers the dispatched object so that the store can be asked whether
 * this very request is still running.
 */
import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { E2E_MESSAGE_TYPE } from '@/lib/e2e';
import { events, logEvent } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { plainPreview } from '@/screens/message/plainPreview';
import { useAppDispatch, useAppSelector } from '@/store';
import { createDiscussionRequest } from '@/store/actions/createDiscussion';
import type { NewDiscussion } from '@/store/types';
import { findUsername, type SearchResult } from '@/sync/rooms/search';
import { useColors } from '@/theme';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';
import * as HeaderButton from '@/ui/HeaderButton';
import { LoadingModal } from '@/ui/LoadingModal';
import { sharedStyles } from '@/ui/sharedStyles';
import { Switch } from '@/ui/Switch';

import { DiscussionUserSelector } from './DiscussionUserSelector';
import { Labelled } from './Labelled';
import { ParentChannelSelector } from './ParentChannelSelector';

/** Begins a room of its own for one subject of another room, or for one message in it. */
export function CreateDiscussionView({ navigation, route }: ScreenProps<'CreateDiscussionView'>) {
  const { channel: given, message } = route.params ?? {};
  const { auxiliaryBackground, bodyText, titleText } = useColors();
  const dispatch = useAppDispatch();
  const [request, setRequest] = useState<NewDiscussion>();
  // True only for the object this screen dispatched, by reference; it shows the modal and makes
  // submit ignore further presses.
  const isCreating = useAppSelector(
    ({ createDiscussion }) => createDiscussion.isFetching && createDiscussion.request === request,
  );
  const isEncryptionOn = useAppSelector((state) => state.encryption.enabled);
  const [channel, setChannel] = useState(given);
  // The server reads the name, and must not read what is encrypted.
  const [name, setName] = useState(message?.t === E2E_MESSAGE_TYPE ? '' : plainPreview(message?.msg ?? ''));
  // Kept as search results for the selector and turned into usernames at submit.
  const [people, setPeople] = useState<SearchResult[]>([]);
  // Starts from the global setting; choosing a parent replaces it with that room's own.
  const [encrypted, setEncrypted] = useState(isEncryptionOn);
  // Rooms of type `d` and `p` qualify. In any other, `c` for instance, the switch disappears and
  // the request omits `encrypted`, whatever the state still holds.
  const canEncrypt = isEncryptionOn && (channel?.t === 'd' || channel?.t === 'p');

  // A parent that is itself a discussion hands on its own parent: with prid `a` and rid `b` the
  // new room goes under `a`, while a room without a prid stands as the parent itself.
  const submit = useEffectEvent(() => {
    // Discussions don't have discussions of their own.
    const prid = channel?.prid || channel?.rid;
    if (isCreating || !prid) return;
    const data = {
      prid,
      pmid: message?.id,
      t_name: name,
      reply: '',
      users: people.map(findUsername),
      ...(canEncrypt && { encrypted }),
    };
    // Kept as the same object that is dispatched next, since isCreating compares references.
    setRequest(data);
    dispatch(createDiscussionRequest(data));
  });

  // Both parts are trimmed, so a name of blanks keeps the button away. Being a boolean, it changes
  // seldom, and the header is not set anew at each letter.
  const isReady = Boolean(channel?.rid?.trim() && name.trim());
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () =>
        isReady && (
          <HeaderButton.Container>
            <HeaderButton.Item
              title={i18n.t('Create')}
              onPress={() => submit()}
              testID="create-discussion-submit"
            />
          </HeaderButton.Container>
        ),
    });
  }, [navigation, isReady]);

  return (
    <FormScreenContainer backgroundColor={auxiliaryBackground} testID="create-discussion-view">
      <Text style={[sharedStyles.textRegular, styles.text, { color: bodyText }]}>
        {i18n.t('Discussion_Desc')}
      </Text>
      <ParentChannelSelector
        selected={channel}
        disabled={Boolean(given)}
        onSelect={(room) => {
          logEvent(events.CD_SELECT_CHANNEL);
          setChannel(room);
          // Overrides a choice already made on the switch; a room without the flag turns it off.
          setEncrypted(Boolean(room.encrypted));
        }}
      />
      <Labelled label={i18n.t('Discussion_name')}>
        <FormTextInput
          placeholder={i18n.t('A_meaningful_name_for_the_discussion_room')}
          value={name}
          onChangeText={setName}
          containerStyle={styles.field}
          inputStyle={styles.name}
          testID="multi-select-discussion-name"
        />
      </Labelled>
      <DiscussionUserSelector
        selected={people}
        onSelect={(chosen) => {
          logEvent(events.CD_SELECT_USERS);
          setPeople(chosen);
        }}
      />
      {canEncrypt && (
        <View style={styles.choice}>
          <Text aria-hidden style={[sharedStyles.textSemibold, styles.text, { color: titleText }]}>
            {i18n.t('Encrypted')}
          </Text>
          <Switch
            value={encrypted}
            onValueChange={(value) => {
              logEvent(events.CD_TOGGLE_ENCRY);
              setEncrypted(value);
            }}
            accessibilityLabel={i18n.t('Encrypted')}
          />
        </View>
      )}
      <LoadingModal visible={isCreating} />
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  text: { fontSize: 14, lineHeight: 20 },
  field: { marginTop: 0 },
  name: { height: 48, fontSize: 16, borderRadius: 4 },
  choice: { marginTop: 20, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
