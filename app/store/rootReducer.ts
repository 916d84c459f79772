/*
 * Joins the slice reducers into the one that the store's state is built by. Each action reaches
 * every slice reducer, each sees only its own part, and the root object stays identical when no
 * part changed.
 */
import { combineReducers } from 'redux';

import activeUsers from './reducers/activeUsers';
import app from './reducers/app';
import crashReport from './reducers/crashReport';
import createChannel from './reducers/createChannel';
import createDiscussion from './reducers/createDiscussion';
import customEmojis from './reducers/customEmojis';
import encryption from './reducers/encryption';
import inquiry from './reducers/inquiry';
import inviteLinks from './reducers/inviteLinks';
import login from './reducers/login';
import meteor from './reducers/meteor';
import permissions from './reducers/permissions';
import roles from './reducers/roles';
import room from './reducers/room';
import rooms from './reducers/rooms';
import selectedUsers from './reducers/selectedUsers';
import server from './reducers/server';
import settings from './reducers/settings';
import share from './reducers/share';
import sortPreferences from './reducers/sortPreferences';
import unreadNumber from './reducers/unreadNumber';
import usersTyping from './reducers/usersTyping';
import verifyCode from './reducers/verifyCode';

/**
 * The keys become the property names of the state, which selectors destructure, so renaming one
 * breaks its readers. Their order doesn't affect the result, as no reducer sees another's slice.
 */
export const rootReducer = combineReducers({
  settings,
  login,
  meteor,
  server,
  selectedUsers,
  createChannel,
  app,
  room,
  rooms,
  sortPreferences,
  share,
  crashReport,
  customEmojis,
  activeUsers,
  usersTyping,
  inviteLinks,
  createDiscussion,
  inquiry,
  encryption,
  permissions,
  roles,
  unreadNumber,
  verifyCode,
});

/**
 * Derived from the reducers, so a new slice appears in the type by itself.
 */
export type RootState = ReturnType<typeof rootReducer>;
