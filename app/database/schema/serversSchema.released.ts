import { appSchema as makeSchema, tableSchema } from '@nozbe/watermelondb';

import { boolean, INDEXED, number, OPTIONAL, text } from './columns';

/** Of the one database that no server owns: which servers there are, and who is logged in where. */
export const serversSchema = makeSchema({
  version: 12,
  tables: [
    tableSchema({
      name: 'users',
      columns: [
        // Held the login token in early releases. Now empty: tokens are kept encrypted, elsewhere.
        text('token', OPTIONAL),
        text('username', OPTIONAL),
        text('name', OPTIONAL),
        text('language', OPTIONAL),
        text('status', OPTIONAL),
        text('statusText', OPTIONAL),
        text('roles', OPTIONAL),
        boolean('login_email_password', OPTIONAL),
        boolean('show_message_in_main_thread', OPTIONAL),
        text('avatar_etag', OPTIONAL),
        boolean('is_from_webview', OPTIONAL),
      ],
    }),
    tableSchema({
      name: 'servers',
      columns: [
        text('name', OPTIONAL),
        text('icon_url', OPTIONAL),
        boolean('use_real_name', OPTIONAL),
        text('file_upload_media_type_white_list', OPTIONAL),
        number('file_upload_max_file_size', OPTIONAL),
        number('rooms_updated_at', OPTIONAL),
        text('version', OPTIONAL),
        number('last_local_authenticated_session', OPTIONAL),
        boolean('auto_lock', OPTIONAL),
        number('auto_lock_time', OPTIONAL),
        boolean('biometry', OPTIONAL),
        text('unique_id', OPTIONAL),
        boolean('e2e_enable', OPTIONAL),
        boolean('lock_due', OPTIONAL),
      ],
    }),
    tableSchema({
      name: 'servers_history',
      columns: [text('url', INDEXED), text('username', OPTIONAL), number('updated_at')],
    }),
  ],
});
