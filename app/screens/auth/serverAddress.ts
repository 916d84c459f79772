import { PreferenceStore } from '@/lib/preferenceStore';
import { BASIC_AUTH_KEY } from '@/lib/storageKeys';

/** Appended to a workspace's bare name. */
const CLOUD_DOMAIN = 'halvora.example';

const BARE_NAME = /^(?!htt)(?!.*(?:loca|local|localh|localho|localhos|localhost\d*)$)[\w-]{3,}$/;
const HOST = /^(https?:\/\/)?(localhost|[\w-]+(\.[\w-]+)+)(:\d+)?$/;
/** An address with a user's name and password before the host; people leave the scheme out here too. */
const WITH_CREDENTIALS = /^\s*(https?:\/\/)?([^/?#]*)@([^/?#]*)/;

/** Turns what was typed or configured as a workspace's address into the form that names the server everywhere. */
export function completeUrl(typed: string): string {
  const [, scheme = '', , host] = WITH_CREDENTIALS.exec(typed) ?? [];
  // The slash goes first: left in place it would keep a typed host from getting its scheme.
  let address = (host === undefined ? typed : scheme + host)
    .replace(/\s/g, '')
    .replace(/\\/g, '/')
    .replace(/\/+$/, '');
  if (BARE_NAME.test(address)) address = `${address}.${CLOUD_DOMAIN}`;
  if (HOST.test(address) && !/^https?:\/\//.test(address)) {
    address = `${address.startsWith('localhost') ? 'http' : 'https'}://${address}`;
  }
  return address;
}

const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)));

/** Keeps the credentials typed inside an address, for requests to that one server. */
export async function basicAuth(server: string, typed: string): Promise<void> {
  const credentials = WITH_CREDENTIALS.exec(typed)?.[2];
  if (credentials) await PreferenceStore.setStringAsync(`${BASIC_AUTH_KEY}-${server}`, toBase64(credentials));
}
