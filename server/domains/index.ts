import { addAvatars } from './avatars';
import { addLogin } from './login';
import { addMethodsOverRest } from './methods-over-rest';
import { addOperatorSite } from './operator-site';
import { addServerInfo } from './server-info';
import type { Services } from './services';
import { addSettings } from './settings';
import { addStreams } from './streams';
import { addUploads } from './uploads';

export function addAllDomains(services: Services) {
  addServerInfo(services);
  addSettings(services);
  addLogin(services);
  addStreams(services);
  addMethodsOverRest(services);
  addAvatars(services);
  addUploads(services);
  addOperatorSite(services);
}
