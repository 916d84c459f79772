/*
 * Brings the database that lists the servers and their users from version 2 up to 12, by adding
 * columns and one table. WatermelonDB runs what lies above the version of the file, in rising
 * order, so that one at 10 gets 11 and 12.
 */
import { addColumns, createTable, schemaMigrations } from '@nozbe/watermelondb/Schema/migrations';

import { boolean, INDEXED, number, OPTIONAL, text } from './columns';

/**
 * The last version here and that of `serversSchema` have to rise together, with each new column in
 * both, since a new database is made from the schema alone. Version 6 changes nothing but keeps
 * its place: WatermelonDB wants the versions without a gap.
 */
export const serversMigrations = schemaMigrations({
  migrations: [
    {
      toVersion: 3,
      steps: [addColumns({ table: 'users', columns: [text('statusText', OPTIONAL)] })],
    },
    {
      toVersion: 4,
      steps: [
        addColumns({
          table: 'servers',
          columns: [
            number('last_local_authenticated_session', OPTIONAL),
            boolean('auto_lock', OPTIONAL),
            number('auto_lock_time', OPTIONAL),
            boolean('biometry', OPTIONAL),
          ],
        }),
      ],
    },
    {
      toVersion: 5,
      steps: [addColumns({ table: 'servers', columns: [text('unique_id', OPTIONAL)] })],
    },
    { toVersion: 6, steps: [] },
    {
      toVersion: 7,
      steps: [addColumns({ table: 'users', columns: [boolean('login_email_password', OPTIONAL)] })],
    },
    {
      toVersion: 8,
      steps: [addColumns({ table: 'servers', columns: [boolean('e2e_enable', OPTIONAL)] })],
    },
    {
      toVersion: 9,
      steps: [
        createTable({
          name: 'servers_history',
          columns: [text('url', INDEXED), text('username', OPTIONAL), number('updated_at')],
        }),
      ],
    },
    {
      toVersion: 10,
      steps: [
        addColumns({
          table: 'users',
          columns: [boolean('show_message_in_main_thread', OPTIONAL), text('avatar_etag', OPTIONAL)],
        }),
      ],
    },
    {
      toVersion: 11,
      steps: [addColumns({ table: 'users', columns: [boolean('is_from_webview', OPTIONAL)] })],
    },
    {
      toVersion: 12,
      steps: [addColumns({ table: 'servers', columns: [boolean('lock_due', OPTIONAL)] })],
    },
  ],
});
