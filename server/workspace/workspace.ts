import { Messages } from './messages';
import { Rooms } from './rooms';
import { Settings, type SettingValue } from './settings';
import { Tokens } from './tokens';
import { Uploads } from './uploads';
import { Users } from './users';

/** All that one chat server knows, in memory. */
export class Workspace {
  readonly users = new Users();
  readonly rooms = new Rooms();
  readonly messages = new Messages(this.users, this.rooms);
  readonly uploads = new Uploads();
  readonly tokens = new Tokens();
  readonly settings: Settings;

  constructor(settings: Record<string, SettingValue>, startedAt = new Date()) {
    this.settings = new Settings(settings, startedAt);
  }
}
