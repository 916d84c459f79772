/*
 * Lists what can be done in a room and starts it. The rules in findActions decide which actions
 * appear and in what groups, toRow turns each name into a row, and the press table says what a row
 * does: some open another screen, others do work on the room. Work goes through run, which lets
 * one operation through at a time and marks its row as busy. The encryption row stands apart: it
 * carries a switch that acts on the stored record directly.
 */
import { useState } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { events, findEvent, logEvent } from '@/lib/log';
import { canAutoTranslate, getUserRoles } from '@/lib/roles';
import { getRoomTitle } from '@/lib/rooms';
import type { ScreenProps } from '@/navigation/types';
import type { MessagesParams } from '@/screens/message-lists/kinds';
import { type Row, RowSections } from '@/screens/shared/RowSections';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { callJitsi } from '@/sync/calls/callJitsi';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import * as List from '@/ui/List';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Switch } from '@/ui/Switch';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import * as operations from './actions/operations';
import { RoomCard } from './actions/RoomCard';
import { type ActionName, ACTIONS, findActions, mayEncrypt } from './actions/rules';
import { toggleEncrypted } from './actions/toggleEncrypted';
import { useRoomDetails } from './actions/useRoomDetails';
import { usePermissions } from './storedRoom';

/**
 * The rows of these actions get the danger color for both title and icon.
 */
const DANGEROUS: ActionName[] = ['block', 'unblock', 'leave'];

/** What the user can do in a room or with it. */
export function RoomActionsView({ navigation, route }: ScreenProps<'RoomActionsView'>) {
  const { dangerColor } = useColors();
  // Passed as an initializer, getContext runs once when the screen mounts, and the same context is
  // used for as long as the screen lives.
  const [context] = useState(getContext);
  const { room, stored, joined, membersCount, memberId, member, canReturn } = useRoomDetails(route.params);
  const may = usePermissions(stored);
  const settings = useAppSelector((state) => state.settings);
  const version = useAppSelector((state) => state.server.version);
  const canEncrypt = useAppSelector((state) => state.encryption.enabled);
  const username = useAppSelector((state) => getUserSelector(state).username);
  // Only the presence of the key counts, not the value kept under it.
  const isLeaving = useAppSelector((state) => route.params.rid in state.room.ending);
  const canTranslate = useAppSelector(({ settings, permissions, login, share }) =>
    canAutoTranslate(settings, permissions, getUserRoles(login.user, share.user)),
  );
  // The action whose row shows the loading indicator. It starts as 'leave' so that a room already
  // ending when the screen opens shows the indicator on that row.
  const [latest, setLatest] = useState<ActionName>('leave');
  const [isRunning, setRunning] = useState(false);
  // An encrypted room can always be freed. Its switch stays below the finger then.
  const [wasEncrypted, setWasEncrypted] = useState(false);
  // Setting state while rendering makes React render again at once, and the check on wasEncrypted
  // keeps that from looping. The flag is never set back: when an encrypted room is freed,
  // room.encrypted turns false but hasEncryption stays true, even if encryption is not enabled for
  // the user.
  if (room.encrypted && !wasEncrypted) setWasEncrypted(true);
  const hasEncryption = canEncrypt || wasEncrypted;

  const { rid } = route.params;
  const title = getRoomTitle(room, settings, username);
  // The parameters for RoomInfoView, which picks its card by the type in t.
  const about = { rid, t: room.t, room, member };
  // What every operation works on. It is empty without a context, and then run and addUsers do
  // nothing.
  const subject = context && { context, rid, room, title, navigation };

  /** One at a time: a second press must not ask or call twice. */
  const run = async (name: ActionName, work: (subject: operations.Subject) => unknown) => {
    // A room that is ending blocks new work too, even when no operation of this screen is running
    // any more.
    if (!subject || isRunning || isLeaving) return;
    setLatest(name);
    setRunning(true);
    try {
      // The await also takes a plain value, so work need not return a promise. The flag is cleared
      // even when the work throws; otherwise every later press would be refused.
      await work(subject);
    } finally {
      setRunning(false);
    }
  };

  // Serves both blocking and unblocking: the operation gets the member but not the direction.
  // Without a memberId nothing is called.
  const toggleBlock = (subject: operations.Subject) => memberId && operations.toggleBlock(subject, memberId);

  // The event is looked up by a name built from the list: 'Files' gives 'RA_GO_MESSAGESFILES'. A
  // new kind of list therefore needs an event named to match.
  const openList = (name: MessagesParams['name']) => {
    logEvent(findEvent(`RA_GO_MESSAGES${name.toUpperCase()}`));
    navigation.navigate('MessagesView', { rid, name });
  };

  const roomToCall = { rid, t: room.t, name: room.name, usernames: room.usernames };
  // The type demands a handler for every action but 'encrypted', so an action added to ActionName
  // does not compile until it has one here.
  const press: Record<Exclude<ActionName, 'encrypted'>, () => unknown> = {
    // The third argument is all that sets a voice call apart from the video call below.
    voiceCall: () => run('voiceCall', ({ context }) => callJitsi(context, roomToCall, true)),
    videoCall: () => run('videoCall', ({ context }) => callJitsi(context, roomToCall)),
    members: () => {
      logEvent(events.RA_GO_ROOMMEMBERS);
      navigation.navigate('RoomMembersView', { rid, room });
    },
    addUsers: () => {
      if (!subject) return;
      logEvent(events.RA_GO_SELECTEDUSERS);
      // The operation is handed to the next screen as a parameter and does not start here. It
      // keeps the subject of this render.
      navigation.navigate('SelectedUsersView', { nextAction: () => operations.addUsers(subject) });
    },
    inviteUsers: () => {
      logEvent(events.RA_GO_INVITEUSERS);
      navigation.navigate('InviteUsersView', { rid });
    },
    files: () => openList('Files'),
    mentions: () => openList('Mentions'),
    starred: () => openList('Starred'),
    pinned: () => openList('Pinned'),
    autoTranslate: () => {
      logEvent(events.RA_GO_AUTOTRANSLATE);
      navigation.navigate('AutoTranslateView', { rid });
    },
    notifications: () => {
      logEvent(events.RA_GO_NOTIFICATIONPREF);
      navigation.navigate('NotificationPrefView', { rid, room });
    },
    convertToTeam: () => run('convertToTeam', operations.convertToTeam),
    moveToTeam: () => run('moveToTeam', operations.moveToTeam),
    convertToChannel: () => run('convertToChannel', operations.convertToChannel),
    closeConversation: () => run('closeConversation', operations.closeConversation),
    // This only opens a screen, so it does not go through run. It still sets the latest action, so
    // that if the room begins to end after this, the indicator appears on this row and not on the
    // one pressed before.
    forward: () => {
      if (isLeaving) return;
      setLatest('forward');
      logEvent(events.RA_GO_FORWARDLIVECHAT);
      navigation.navigate('ForwardLivechatView', { rid });
    },
    returnToQueue: () => run('returnToQueue', operations.returnToQueue),
    visitedPages: () => {
      logEvent(events.RA_GO_VISITORNAVIGATION);
      navigation.navigate('VisitorNavigationView', { rid });
    },
    block: () => run('block', toggleBlock),
    unblock: () => run('unblock', toggleBlock),
    // The main room of a team stands for the team, so leaving it takes the operation for teams.
    leave: () => run('leave', room.teamMain ? operations.leaveTeam : operations.leaveChannel),
  };

  const toRow = (name: ActionName): Row => {
    const { title, glyph, testID } = ACTIONS[name];
    const color = DANGEROUS.includes(name) ? dangerColor : undefined;
    const row = { title, testID, color, left: () => <List.Icon name={glyph} color={color} /> };
    if (name === 'encrypted') {
      // Nobody has a role in a conversation of two: it is theirs alike.
      const isAllowed = room.t === 'd' || mayEncrypt(version, may);
      // Without encryption enabled for the user, the switch works in one direction only. With
      // canEncrypt false and the stored room encrypted, an allowed user can turn it off; after
      // that both are false and the switch is disabled, while its row stays. A room that is not
      // stored can't be changed at all.
      const disabled = !stored || !isAllowed || !(canEncrypt || stored.encrypted);
      return { ...row, disabled, control: () => <EncryptionSwitch room={stored} disabled={disabled} /> };
    }
    // Leaving goes on after the operation that asked for it.
    const isBusy = name === latest && (isRunning || isLeaving);
    // A busy row keeps its handler and merely swaps the arrow for the indicator; it is run that
    // turns the press away. The count is added for members only, and only above zero: 12 gives
    // '12' and the translated word, which is why the subtitle must not be translated again.
    return {
      ...row,
      onPress: press[name],
      showActionIndicator: !isBusy,
      right: isBusy ? () => <LoadingIndicator style={null} /> : undefined,
      ...(name === 'members' &&
        membersCount > 0 && { subtitle: `${membersCount} ${i18n.t('members')}`, translateSubtitle: false }),
    };
  };

  return (
    <ThemedSafeAreaView testID="room-actions-view">
      <ThemedStatusBar />
      <List.Container testID="room-actions-scrollview">
        <List.Section>
          <List.Separator />
          <RoomCard
            room={room}
            title={title}
            memberId={memberId}
            statusText={member?.statusText}
            onPress={() => {
              logEvent(events.RA_GO_ROOMINFO);
              navigation.navigate('RoomInfoView', about);
            }}
          />
          <List.Separator />
        </List.Section>
        <RowSections
          sections={findActions({ room, joined, may, settings, hasEncryption, canTranslate, canReturn }).map(
            (names) => names.map(toRow),
          )}
        />
      </List.Container>
    </ThemedSafeAreaView>
  );
}

type SwitchProps = { room?: SubscriptionRecord; disabled: boolean };

/**
 * Keeps no state of its own: the position follows the stored record, so it moves for good only
 * when the record changes.
 */
function EncryptionSwitch({ room, disabled }: SwitchProps) {
  return (
    <Switch
      value={Boolean(room?.encrypted)}
      disabled={disabled}
      accessibilityLabel={i18n.t('Encrypted')}
      onValueChange={(isOn) => {
        const context = getContext();
        if (context && room) void toggleEncrypted(context, room, isOn);
      }}
    />
  );
}
