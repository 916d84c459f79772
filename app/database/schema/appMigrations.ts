/*
 * Brings the database of a server's rooms and messages from an earlier version up to 24.
 * WatermelonDB runs the steps above the version that a file has, in rising order: one at 21 gets
 * 22, 23 and 24. Steps either change tables, with the column helpers that the schemas use too, or
 * change rows in plain SQL, as 16 and 23 do. The marker condition finds a prefix by a range: "."
 * comes right after "-" in ASCII, so `load-more-x` lies between the two bounds, and `load-more.`
 * itself does not.
 */
import {
  addColumns,
  createTable,
  schemaMigrations,
  unsafeExecuteSql,
} from '@nozbe/watermelondb/Schema/migrations';

import { boolean, INDEXED, number, OPTIONAL, text } from './columns';

/**
 * The app refuses ids that begin like those of its own rows among the messages, which tell where more of a history can be
 * loaded. What has such an id may have taken the place of one, so that its room is loaded anew from its end.
 */
const PASSES_FOR_MARKER =
  `"id" >= 'load-more-' and "id" < 'load-more.' and ` +
  `("t" is null or "t" not in ('load_more', 'load_previous_chunk', 'load_next_chunk'))`;

/**
 * A new database is made from the schema and skips these steps, so a new column must stand in
 * both, and the schema's version must rise too. A step that has run on a device doesn't run there
 * again: add a version, don't edit one. In 16 the rooms are reset first, since they are found
 * through messages that the next statement deletes. Its length limit counts bytes: 400 characters
 * of three bytes each make 1200 and go. In 23 the column must exist before it is filled, and the
 * `where` leaves rows without such a message untouched.
 */
export const appMigrations = schemaMigrations({
  migrations: [
    {
      toVersion: 2,
      steps: [addColumns({ table: 'subscriptions', columns: [number('jitsi_timeout', OPTIONAL)] })],
    },
    {
      toVersion: 3,
      steps: [addColumns({ table: 'subscriptions', columns: [boolean('hide_unread_status', OPTIONAL)] })],
    },
    {
      toVersion: 4,
      steps: [
        addColumns({ table: 'messages', columns: [text('blocks', OPTIONAL)] }),
        addColumns({ table: 'slash_commands', columns: [text('app_id', OPTIONAL)] }),
      ],
    },
    {
      toVersion: 5,
      steps: [addColumns({ table: 'settings', columns: [text('value_as_array', OPTIONAL)] })],
    },
    {
      toVersion: 6,
      steps: [addColumns({ table: 'subscriptions', columns: [text('sys_mes', OPTIONAL)] })],
    },
    {
      toVersion: 7,
      steps: [
        addColumns({
          table: 'subscriptions',
          columns: [text('uids', OPTIONAL), text('usernames', OPTIONAL)],
        }),
      ],
    },
    {
      toVersion: 8,
      steps: [
        addColumns({ table: 'messages', columns: [text('emoji', OPTIONAL)] }),
        addColumns({ table: 'thread_messages', columns: [text('emoji', OPTIONAL)] }),
        addColumns({ table: 'threads', columns: [text('emoji', OPTIONAL)] }),
        addColumns({
          table: 'subscriptions',
          columns: [
            boolean('banner_closed', OPTIONAL),
            text('visitor', OPTIONAL),
            text('department_id', OPTIONAL),
            text('served_by', OPTIONAL),
            text('livechat_data', OPTIONAL),
            text('tags', OPTIONAL),
          ],
        }),
        addColumns({
          table: 'rooms',
          columns: [
            text('v', OPTIONAL),
            text('department_id', OPTIONAL),
            text('served_by', OPTIONAL),
            text('livechat_data', OPTIONAL),
            text('tags', OPTIONAL),
          ],
        }),
      ],
    },
    {
      toVersion: 9,
      steps: [addColumns({ table: 'subscriptions', columns: [number('group_mentions', OPTIONAL)] })],
    },
    {
      toVersion: 10,
      steps: [
        addColumns({
          table: 'subscriptions',
          columns: [text('e2e_key', OPTIONAL), boolean('encrypted', OPTIONAL), text('e2e_key_id', OPTIONAL)],
        }),
        addColumns({ table: 'messages', columns: [text('e2e', OPTIONAL)] }),
        addColumns({ table: 'thread_messages', columns: [text('e2e', OPTIONAL)] }),
        addColumns({ table: 'threads', columns: [text('e2e', OPTIONAL)] }),
        addColumns({ table: 'rooms', columns: [text('e2e_key_id', OPTIONAL)] }),
      ],
    },
    {
      toVersion: 11,
      steps: [
        addColumns({ table: 'messages', columns: [boolean('tshow', OPTIONAL)] }),
        createTable({
          name: 'users',
          columns: [
            text('_id', INDEXED),
            text('name', OPTIONAL),
            text('username', INDEXED),
            text('avatar_etag', OPTIONAL),
          ],
        }),
        addColumns({
          table: 'subscriptions',
          columns: [
            text('tunread', OPTIONAL),
            text('tunread_user', OPTIONAL),
            text('tunread_group', OPTIONAL),
            text('avatar_etag', OPTIONAL),
          ],
        }),
        addColumns({ table: 'rooms', columns: [text('avatar_etag', OPTIONAL)] }),
      ],
    },
    {
      toVersion: 12,
      steps: [addColumns({ table: 'subscriptions', columns: [text('ignored', OPTIONAL)] })],
    },
    {
      toVersion: 13,
      steps: [
        addColumns({
          table: 'subscriptions',
          columns: [text('team_id', INDEXED), boolean('team_main', OPTIONAL)],
        }),
      ],
    },
    {
      toVersion: 14,
      steps: [
        addColumns({ table: 'uploads', columns: [text('tmid', OPTIONAL), number('duration', OPTIONAL)] }),
      ],
    },
    {
      toVersion: 15,
      steps: [
        addColumns({
          table: 'subscriptions',
          columns: [
            boolean('disable_notifications', OPTIONAL),
            boolean('mute_group_mentions', OPTIONAL),
            text('desktop_notifications', OPTIONAL),
            text('mobile_push_notifications', OPTIONAL),
            text('audio_notifications', OPTIONAL),
            text('audio_notification_value', OPTIONAL),
            number('desktop_notification_duration', OPTIONAL),
            text('email_notifications', OPTIONAL),
          ],
        }),
      ],
    },
    {
      toVersion: 16,
      steps: [
        unsafeExecuteSql(
          `update "subscriptions" set "last_open" = null where "id" in ` +
            `(select "rid" from "messages" where ${PASSES_FOR_MARKER});`,
        ),
        ...['messages', 'threads', 'thread_messages'].flatMap((table) => [
          unsafeExecuteSql(`delete from "${table}" where ${PASSES_FOR_MARKER};`),
          // Too long to be asked for.
          unsafeExecuteSql(
            `delete from "${table}" where "id" in ` +
              `(select "id" from "${table}" where length(cast("id" as blob)) > 1000);`,
          ),
        ]),
      ],
    },
    {
      toVersion: 17,
      steps: [addColumns({ table: 'subscriptions', columns: [text('former_e2e_key', OPTIONAL)] })],
    },
    {
      toVersion: 18,
      steps: [
        addColumns({ table: 'uploads', columns: [number('begun_at', OPTIONAL), text('not_as', OPTIONAL)] }),
      ],
    },
    {
      toVersion: 19,
      steps: [
        addColumns({
          table: 'subscriptions',
          columns: [number('own_changed_at', OPTIONAL), number('shared_changed_at', OPTIONAL)],
        }),
      ],
    },
    {
      toVersion: 20,
      steps: [addColumns({ table: 'rooms', columns: [text('former_e2e_key', OPTIONAL)] })],
    },
    {
      toVersion: 21,
      steps: [addColumns({ table: 'uploads', columns: [text('room_name', OPTIONAL)] })],
    },
    {
      toVersion: 22,
      steps: [addColumns({ table: 'rooms', columns: [text('draft_message', OPTIONAL)] })],
    },
    {
      toVersion: 23,
      steps: ['threads', 'thread_messages'].flatMap((table) => [
        addColumns({ table, columns: [text('blocks', OPTIONAL)] }),
        // Where the room has the message too, it has them already.
        unsafeExecuteSql(
          `update "${table}" set "blocks" = ` +
            `(select "blocks" from "messages" where "messages"."id" = "${table}"."id") ` +
            `where "id" in (select "id" from "messages" where "blocks" is not null);`,
        ),
      ]),
    },
    {
      toVersion: 24,
      steps: [addColumns({ table: 'uploads', columns: [text('refusal', OPTIONAL)] })],
    },
  ],
});
