/*
 * Gathers the functions that register the server's calls and runs them on one Services object.
 * Each of them gets the same object and adds its handlers to it, as addHistory does with
 * calls.rest and calls.method. Importing a module registers nothing by itself: a function that is
 * imported here but not in the list leaves its calls unknown to the server. What the domains share
 * at run time reaches them through services and the workspace that a call hands to its handler.
 */
import { addAccountDeletion } from './account-deletion';
import { addAdministration } from './administration';
import { addAvatars } from './avatars';
import { addAvoidingPeople } from './avoiding-people';
import { addChangingMessages } from './changing-messages';
import { addClosingRooms } from './closing-rooms';
import { addCommands } from './commands';
import { addConferences } from './conferences';
import { addCreatingRooms } from './creating-rooms';
import { addCustomEmojis } from './custom-emojis';
import { addDeskQueue } from './desk-queue';
import { addDeskRecords } from './desk-records';
import { addDirectMessages } from './direct-messages';
import { addDiscussions } from './discussions';
import { addEncryptionKeys } from './encryption-keys';
import { addFinding } from './finding';
import { addHistory } from './history';
import { addInteractions } from './interactions';
import { addInvites } from './invites';
import { addJoiningRooms } from './joining-rooms';
import { addLeavingRooms } from './leaving-rooms';
import { addLogin } from './login';
import { addMemberRights } from './member-rights';
import { addMemberServices } from './member-services';
import { addMembers } from './members';
import { addMessageLists } from './message-lists';
import { addMessageMarks } from './message-marks';
import { addMessages } from './messages';
import { addMethodsOverRest } from './methods-over-rest';
import { addOperatorSite } from './operator-site';
import { addOutsideLogins } from './outside-logins';
import { addPeopleNearby } from './people-nearby';
import { addPermissions } from './permissions';
import { addPhoneAccounts } from './phone-accounts';
import { addPreferences } from './preferences';
import { addPresence } from './presence';
import { addProfile } from './profile';
import { addProfilePictures } from './profile-pictures';
import { addPushTokens } from './push-tokens';
import { addReadReceipts } from './read-receipts';
import { addRoomInfo } from './room-info';
import { addRoomMarks } from './room-marks';
import { addRoomPreferences } from './room-preferences';
import { addRoomSettings } from './room-settings';
import { addRoomSync } from './room-sync';
import { addServerInfo } from './server-info';
import type { Services } from './services';
import { addSettings } from './settings';
import { addStreams } from './streams';
import { addTeamEndings } from './team-endings';
import { addTeamRooms } from './team-rooms';
import { addTeams } from './teams';
import { addThreads } from './threads';
import { addTranslation } from './translation';
import { addTyping } from './typing';
import { addUploads } from './uploads';

/**
 * The functions run from top to bottom, so one that needs another's registration while it runs has
 * to stand below it; what is looked up only when a call arrives does not depend on the order. The
 * headings are for readers alone. Results are dropped, so a function that returned a promise would
 * not be waited for.
 */
const domains: ((services: Services) => void)[] = [
  // Before signing in
  addServerInfo,
  addSettings,
  addOperatorSite,
  // Accounts
  addLogin,
  addOutsideLogins,
  addPhoneAccounts,
  addProfile,
  addProfilePictures,
  addPreferences,
  addPushTokens,
  addEncryptionKeys,
  addAccountDeletion,
  addMemberServices,
  // The workspace
  addAdministration,
  addPermissions,
  addCustomEmojis,
  addCommands,
  addInteractions,
  addPresence,
  addPeopleNearby,
  addFinding,
  // Rooms
  addRoomSync,
  addRoomInfo,
  addRoomMarks,
  addJoiningRooms,
  addLeavingRooms,
  addDirectMessages,
  addCreatingRooms,
  addDiscussions,
  addRoomSettings,
  addRoomPreferences,
  addClosingRooms,
  addInvites,
  // Members and teams
  addMembers,
  addMemberRights,
  addAvoidingPeople,
  addTeams,
  addTeamRooms,
  addTeamEndings,
  // Visitors
  addDeskQueue,
  addDeskRecords,
  // Messages
  addMessages,
  addChangingMessages,
  addMessageMarks,
  addReadReceipts,
  addMessageLists,
  addTranslation,
  addHistory,
  addThreads,
  addTyping,
  addAvatars,
  addUploads,
  addConferences,
  // Ways to reach them
  addStreams,
  addMethodsOverRest,
];

/**
 * All is registered when this returns. An error in one function ends the loop, and those after it
 * are not run. Called with another services object, it registers everything there again, while
 * constants of the modules, such as the list of apps in interactions, stay shared.
 */
export function addAllDomains(services: Services) {
  for (const add of domains) add(services);
}
