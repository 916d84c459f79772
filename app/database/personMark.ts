import type { SqliteStatement } from '@/platform/sqlite/driver.types';

// A server's file says itself whose chats it holds, so that what is written can depend on it in one transaction.
const KEY = `'person'`;

export const FIND_PERSON = `select "value" from "local_storage" where "key" = ${KEY}`;

/** The same in a row of its own also where the file is nobody's. */
export const READ_PERSON = `select (${FIND_PERSON}) as "value"`;

export const namePerson = (person: string): SqliteStatement => [
  `insert or replace into "local_storage" ("key", "value") values (${KEY}, ?)`,
  [[person]],
];

/** Does nothing where the file is this person's. Else it breaks a rule of the table, and the transaction fails. */
export const requirePerson = (person: string): SqliteStatement => [
  `insert into "local_storage" ("key", "value") select ${KEY}, null where not exists (${FIND_PERSON} and "value" = ?)`,
  [[person]],
];
