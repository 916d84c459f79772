import { isSameServer } from '@/lib/nameServer';
import { PreferenceStore } from '@/lib/preferenceStore';
import { OPERATOR_KEY } from '@/lib/storageKeys';
import { BASE_API_URL } from '@/platform/buildSettings';

// The address that the build names may lead on, as example.com does to www.example.com, and no login follows it there. So the
// operator's server is known by where it leads to, like any other: logins and chats are filed under that address.

const keyOf = () => `${OPERATOR_KEY}-${BASE_API_URL}`;

let found: string | null = null;

/** Where the operator's chat server is. */
export const operatorServer = () => found ?? BASE_API_URL;

export const isBuiltIn = (server: string) => isSameServer(server, BASE_API_URL);

/** To be awaited at the start, before anybody asks for the operator's server. */
export async function recallOperatorServer() {
  found = await PreferenceStore.getStringAsync(keyOf());
}

/** For a start without a network, too. */
export async function keepOperatorServer(server: string) {
  const elsewhere = isBuiltIn(server) ? null : server;
  await PreferenceStore.setStringAsync(keyOf(), elsewhere);
  found = elsewhere;
}
