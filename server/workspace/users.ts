/*
 * Holds the accounts in two indexes, by id and by lower-case user name, that share the same user
 * objects. Adding, renaming and removing keep both in step, so a user name has to be changed
 * through the class and not on the object. Mail addresses and phone numbers have no index and are
 * searched one by one.
 */
import { createHash } from 'node:crypto';
import { randomId } from './ids';
import type { Author, User } from './types';

export const digest = (password: string) => createHash('sha256').update(password).digest('hex');

/**
 * Copies just these three fields, so a whole user can be passed in without the rest ending up in
 * messages.
 */
export const author = ({ _id, username, name }: Author): Author => ({ _id, username, name });

type NewUser = Pick<User, 'username' | 'name'> & Partial<User>;

export class Users {
  private byId = new Map<string, User>();
  private byName = new Map<string, User>();

  add(given: NewUser): User {
    const now = new Date();
    const user: User = {
      _id: randomId(),
      passwordDigest: '',
      emails: [],
      roles: ['user'],
      status: 'offline',
      statusDefault: 'online',
      statusText: '',
      language: 'zh-CN',
      customFields: {},
      preferences: {},
      createdAt: now,
      _updatedAt: given.createdAt ?? now,
      ...given,
    };
    this.byId.set(user._id, user);
    // Users without a name yet are found by id only.
    if (user.username) this.byName.set(user.username.toLowerCase(), user);
    return user;
  }

  rename(user: User, username: string) {
    // The old key comes from the current name, so it has to go before the name changes.
    this.byName.delete(user.username.toLowerCase());
    user.username = username;
    this.byName.set(username.toLowerCase(), user);
  }

  remove(user: User) {
    this.byId.delete(user._id);
    this.byName.delete(user.username.toLowerCase());
  }

  get(id: string): User | undefined {
    return this.byId.get(id);
  }

  named(username: string): User | undefined {
    return this.byName.get(username.toLowerCase());
  }

  withEmail(address: string): User | undefined {
    const wanted = address.toLowerCase();
    return this.all().find((user) => user.emails.some((email) => email.address.toLowerCase() === wanted));
  }

  withPhone(phone: string): User | undefined {
    return this.all().find((user) => user.phone === phone);
  }

  all(): User[] {
    return [...this.byId.values()];
  }
}
