/*
 * Loads the departments and agents that could take over a conversation and offers each list in its
 * own picker. Choosing from either dispatches the same forward request, with a department id or a
 * user id. Whether a forward is under way is read from the store, which drives the loading overlay
 * and blocks a second request. The room's current agent is left out of the agent list.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { isFinal } from '@/lib/askAgain';
import type { ScreenProps } from '@/navigation/types';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { type RootState, store, useAppSelector } from '@/store';
import { forwardRoom } from '@/store/actions/room';
import type { TransferData } from '@/store/types';
import { getContext, type ServerContext } from '@/sync/context';
import { LoadingModal } from '@/ui/LoadingModal';
import { MultiSelectInput } from '@/ui/MultiSelect';
import { OrDivider } from '@/ui/OrDivider';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * Both finders return label and value pairs, the shape the picker takes as its data.
 */
async function findDepartments({ client }: ServerContext) {
  const { departments } = await client.getDepartments();
  return departments.map(({ _id, name }) => ({ label: name, value: _id }));
}

/** Those who could take over now. */
async function findAgents({ client }: ServerContext, servedBy: string | undefined, term: string) {
  // Spreading an undefined `servedBy` adds nothing, so a conversation without an agent excludes
  // nobody. Otherwise the one serving it now is left out, along with whoever is offline or not
  // available.
  const conditions = {
    ...(servedBy && { _id: { $ne: servedBy } }),
    status: { $ne: 'offline' },
    statusLivechat: 'available',
  };
  const { items } = await client.usersAutoComplete({ conditions, term });
  return items.map(({ _id, username }) => ({ label: username, value: _id }));
}

/** Whoever may not see one of the lists still chooses from the other. */
const unlessRefused = <Taker,>(list: Promise<Taker[]>) =>
  list.catch((error): Taker[] => {
    // A final refusal becomes an empty list. Other errors are thrown on and fail the whole load,
    // so that it can be tried again instead of showing a list that is wrongly empty.
    if (!isFinal(error)) throw error;
    return [];
  });

async function findTakers(context: ServerContext, rid: string) {
  // The room must be known first, because its agent is a condition of the agent search; the two
  // lists are then fetched side by side. This request is not covered by `unlessRefused`, so a
  // refusal here fails the load.
  const { room } = await context.client.getRoomInfo(rid);
  const servedBy = room.servedBy?._id;
  const [departments, agents] = await Promise.all([
    unlessRefused(findDepartments(context)),
    unlessRefused(findAgents(context, servedBy, '')),
  ]);
  // `departmentId` marks the present department in the picker, and `servedBy` is needed again for
  // later searches.
  return { departmentId: room.departmentId, departments, servedBy, agents };
}

/** Hands a visitor's conversation on, to a department or to another agent. */
export function ForwardLivechatView({ navigation, route }: ScreenProps<'ForwardLivechatView'>) {
  const { rid } = route.params;
  const [context] = useState(getContext);
  const { answer, failure, retry } = useAnswer(rid, (asked) => findTakers(asked, rid));

  // Kept as a function because it is used twice: as a selector for rendering, and on the store's
  // current state at the moment of a choice.
  const isBusy = ({ room }: RootState) => rid in room.ending;
  const isForwarding = useAppSelector(isBusy);

  const forward = (taker: Pick<TransferData, 'userId' | 'departmentId'>) => {
    // The list calls what it was opened with.
    if (isBusy(store.getState())) return;
    // `taker` adds either `userId` or `departmentId` to the room's id, depending on the picker
    // used.
    store.dispatch(forwardRoom(rid, { roomId: rid, ...taker }));
  };

  if (!answer || !context) return <FirstLoad failure={failure} onRetry={retry} />;
  const { departmentId, departments, servedBy, agents } = answer;
  return (
    <ThemedSafeAreaView testID="forward-livechat-view">
      <ThemedStatusBar />
      <ScrollView contentContainerStyle={styles.content}>
        <MultiSelectInput
          placeholder={i18n.t('Select_a_Department')}
          onPress={() =>
            navigation.navigate('PickerView', {
              title: i18n.t('Forward_to_department'),
              data: departments,
              value: departmentId,
              onChangeValue: (value: string) => forward({ departmentId: value }),
              goBack: false,
            })
          }
          testID="forward-livechat-department"
        />
        <OrDivider />
        <MultiSelectInput
          placeholder={i18n.t('Select_a_User')}
          onPress={() =>
            navigation.navigate('PickerView', {
              title: i18n.t('Forward_to_user'),
              data: agents,
              onChangeValue: (value: string) => forward({ userId: value }),
              // Typing asks the server again under the same conditions as the first list, which
              // was fetched with an empty term. Errors here go to the picker, as `unlessRefused`
              // is not applied.
              onChangeText: (term) => findAgents(context, servedBy, term),
              goBack: false,
            })
          }
          testID="forward-livechat-user"
        />
      </ScrollView>
      <LoadingModal visible={isForwarding} />
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({ content: { padding: 16 } });
