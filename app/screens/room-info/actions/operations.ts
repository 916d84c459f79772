/*
 * Carries out what the user can do with a room, from adding people to leaving, converting, moving
 * or closing it. Operations that need consent ask first, then either dispatch an action to the
 * store or call the server through `attempt`, which reports a failure and answers whether the work
 * was done. Where rooms or a team are to be chosen, they push the selection screen and go on in
 * its `nextAction`. The user may move on during a wait, so a watch is started before it and asked
 * after it, before any navigation.
 */
import type { RoomType } from '@/client/operations/types';
import i18n from '@/i18n';
import { askFirst, showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { undoneText } from '@/lib/errorText';
import { events, logError, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { store } from '@/store';
import { closeRoom, leaveRoom, returnRoom } from '@/store/actions/room';
import { setLoading } from '@/store/actions/selectedUsers';
import type { ServerContext } from '@/sync/context';
import { returnToRoom } from '@/sync/rooms/openScreens';
import { watchScreen } from '@/sync/watchScreen';

import { findTeamRooms } from '../findTeamRooms';
import type { KnownRoom } from '../types';
import { watchKind } from '../watchKind';
import { askForComment } from './askForComment';
import { findTeams } from './findTeams';

/** What an operation works on. */
export type Subject = {
  context: ServerContext;
  rid: string;
  room: KnownRoom;
  title: string;
  navigation: ScreenProps<'RoomActionsView'>['navigation'];
};

type EventName = keyof typeof events;

/** Has the server do it and tells when it doesn't. Answers whether it did. */
async function attempt(
  event: EventName,
  failureEvent: EventName,
  work: () => Promise<unknown>,
  text?: string,
) {
  logEvent(events[event]);
  try {
    await work();
    return true;
  } catch (error) {
    // A cancelled request counts as not done, but brings no alert and no failure event.
    if (isCancelled(error)) return false;
    logEvent(events[failureEvent]);
    // Without `text`, `showFailure` deals with the error alone; with it, the alert is worded from
    // both, and the error has to be logged here.
    if (!text) showFailure(error);
    else {
      logError(error);
      showErrorAlert(undoneText(error, text));
    }
    return false;
  }
}

/** Adds the people whom the user has picked. */
export async function addUsers({ context, rid }: Subject) {
  // Read once, before the request: the choice in the store may change meanwhile, and both
  // `setLoading` calls are to carry the same names.
  const names = store.getState().selectedUsers.users.map(({ name }) => name);
  if (!names.length) return showErrorAlert(i18n.t('Choose_people_first'));
  // Started before the request. If it no longer holds when the answer comes, going back would
  // close some other screen.
  const isAwaited = watchScreen();
  store.dispatch(setLoading(true, names));
  try {
    await context.client.addUsersToRoom(rid, names);
    if (isAwaited()) NavigationService.back();
  } catch (error) {
    showFailure(error);
  } finally {
    store.dispatch(setLoading(false, names));
  }
}

/**
 * The last argument is the state wanted, the opposite of `room.blocker` at the time of the press.
 */
export const toggleBlock = ({ context, rid, room }: Subject, memberId: string) =>
  attempt('RA_TOGGLE_BLOCK_USER', 'RA_TOGGLE_BLOCK_USER_F', () =>
    context.client.toggleBlockUser(rid, memberId, !room.blocker),
  );

const toLeave = ({ rid, room: { t = '', name, teamId } }: Subject) => ({ rid, t, name, teamId });

const confirmLeaving = (message: string) =>
  askFirst({ message, confirmationText: i18n.t('Yes_action_it', { action: i18n.t('leave') }) });

export async function leaveChannel(subject: Subject) {
  const message = i18n.t('Are_you_sure_you_want_to_leave_the_room', { room: subject.title });
  // Started before the question, as the room may change while the dialog is open; a yes counts
  // only if `isSame` still holds.
  const isSame = watchKind(subject.room);
  if ((await confirmLeaving(message)) && isSame()) store.dispatch(leaveRoom('channel', toLeave(subject)));
}

/** Where the server doesn't tell the user's rooms, the team can still be left or converted without them. */
const findOwnRooms = ({ context, room }: Subject) =>
  findTeamRooms(context, room.teamId ?? '', store.getState().login.user.id ?? '').catch((error) => {
    logError(error);
    return [];
  });

export async function leaveTeam(subject: Subject) {
  const { title, navigation } = subject;
  const isSame = watchKind(subject.room);
  // From the selection screen it gets the ticked ids, possibly none; without rooms to choose from
  // it gets no list at all. The check stands in here because the user may take long over the
  // choice.
  const leave = (selected?: string[]) => {
    if (isSame()) store.dispatch(leaveRoom('team', toLeave(subject), selected));
  };
  const isAwaited = watchScreen();
  const data = await findOwnRooms(subject);
  if (!isAwaited()) return;
  // The selection screen takes the place of the yes-or-no question, which comes only when there
  // are no rooms to show. The `rid` lets that screen keep its spinner while the store has the room
  // under `ending`.
  if (data.length) {
    return navigation.push('SelectListView', {
      rid: subject.rid,
      title: 'Leave_Team',
      infoText: 'Select_Team_Channels',
      data,
      nextAction: leave,
      showAlert: () => showErrorAlert(i18n.t('Last_owner_team_room'), i18n.t('Cannot_leave')),
    });
  }
  if (await confirmLeaving(i18n.t('You_are_leaving_the_team', { team: title }))) leave();
}

const confirmChange = (message: string, confirmationText = i18n.t('Convert')) =>
  askFirst({ title: i18n.t('Confirmation'), message, confirmationText });

export async function convertToTeam({ context, rid, room }: Subject) {
  const isSame = watchKind(room);
  if (!(await confirmChange(i18n.t('Convert_to_Team_Warning'))) || !isSame()) return;
  const { name = '', t } = room;
  const isAwaited = watchScreen();
  const isDone = await attempt('RA_CONVERT_TO_TEAM', 'RA_CONVERT_TO_TEAM_F', () =>
    context.client.convertChannelToTeam({ rid, name, type: t as RoomType }),
  );
  if (isDone && isAwaited()) returnToRoom(rid);
}

export async function convertToChannel(subject: Subject) {
  const { context, rid, room, navigation } = subject;
  const isSame = watchKind(room);
  const convert = async (selected?: string[]) => {
    // Asked after the rooms are chosen. A no just returns, so the selection screen stays open with
    // its choice.
    if (!(await confirmChange(i18n.t('You_are_converting_the_team'))) || !isSame()) return;
    // A watch of its own: the one below covers only the loading of the rooms, and by now the
    // selection screen may lie on top.
    const isAwaited = watchScreen();
    const isDone = await attempt('RA_CONVERT_TEAM_TO_CHANNEL', 'RA_CONVERT_TEAM_TO_CHANNEL_F', () =>
      context.client.convertTeamToChannel({ teamId: room.teamId ?? '', selected }),
    );
    if (isDone && isAwaited()) returnToRoom(rid);
  };
  const isAwaited = watchScreen();
  const data = await findOwnRooms(subject);
  if (!isAwaited()) return;
  if (!data.length) return convert();
  navigation.push('SelectListView', {
    title: 'Converting_Team_To_Channel',
    infoText: 'Select_Team_Channels_To_Delete',
    // Also those that the user alone owns can go.
    data: data.map((item) => ({ ...item, alert: false })),
    nextAction: convert,
  });
}

/** First explains what it means, then lets the user choose the team. */
export async function moveToTeam(subject: Subject) {
  const { context, rid, navigation } = subject;
  const search = (text: string) => {
    logEvent(events.RA_SEARCH_TEAM);
    return findTeams(context, text);
  };
  // `findTeams` puts the team's id in `rid`, so the chosen id can go to the server as `teamId`.
  // The radio list hands over one id at most; with none, `teamId` is undefined, and the list stays
  // open after the alert.
  const move = async ([teamId]: string[]) => {
    if (!teamId) return showErrorAlert(i18n.t('Choose_team_first'));
    const confirmationText = i18n.t('Yes_action_it', { action: i18n.t('move') });
    if (!(await confirmChange(i18n.t('Move_to_Team_Warning'), confirmationText))) return;
    const isAwaited = watchScreen();
    const isDone = await attempt(
      'RA_MOVE_TO_TEAM',
      'RA_MOVE_TO_TEAM_F',
      () => context.client.addRoomsToTeam({ teamId, rooms: [rid] }),
      i18n.t('There_was_an_error_while_action', { action: i18n.t('Move_to_Team') }),
    );
    if (isDone && isAwaited()) returnToRoom(rid);
  };

  const isAwaited = watchScreen();
  // A failure to read the teams is only logged and ends the operation on the next line, while an
  // empty list gets an alert of its own.
  const teams = await findTeams(context).catch(logError);
  if (!teams || !isAwaited()) return;
  if (!teams.length) return showErrorAlert(i18n.t('No_team_to_move_to'));
  navigation.push('SelectListView', {
    title: 'Move_to_Team',
    infoText: 'Move_Channel_Paragraph',
    // The first screen gets no `data` and shows just its text; its button pushes the second one,
    // which starts with the teams already loaded.
    nextAction: () =>
      navigation.push('SelectListView', {
        title: 'Select_Team',
        data: teams,
        isRadio: true,
        onSearch: search,
        nextAction: move,
      }),
  });
}

/** Ends a visitor's conversation, with a comment where the server wants one. */
export async function closeConversation({ context, rid }: Subject) {
  const { Livechat_request_comment_when_closing_conversation: wantsComment } = store.getState().settings;
  const comment = wantsComment ? await askForComment(context, rid) : i18n.t('Chat_closed_by_agent');
  // Only undefined means that the user cancelled. An empty comment is an answer too and closes the
  // conversation, so a test for truthiness would be wrong here.
  if (comment !== undefined) store.dispatch(closeRoom(rid, comment));
}

export async function returnToQueue({ rid }: Subject) {
  const message = i18n.t('Would_you_like_to_return_the_inquiry');
  if (await askFirst({ message, confirmationText: i18n.t('Yes') })) store.dispatch(returnRoom(rid));
}
