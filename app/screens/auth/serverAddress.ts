/** Appended to a workspace's bare name. */
const CLOUD_DOMAIN = 'halvora.example';

const BARE_NAME = /^(?!htt)(?!.*(?:loca|local|localh|localho|localhos|localhost\d*)$)[\w-]{3,}$/;
const HOST = /^(https?:\/\/)?(localhost|[\w-]+(\.[\w-]+)+)(:\d+)?$/;

function dropCredentials(text: string): string {
  try {
    const url = new URL(text);
    return url.username || url.password ? url.origin : text;
  } catch {
    return text;
  }
}

/** Turns what was typed or configured as a workspace's address into the form that names the server everywhere. */
export function completeUrl(typed: string): string {
  // The slash goes first: left in place it would keep a typed host from getting its scheme.
  let address = dropCredentials(typed).replace(/\s/g, '').replace(/\\/g, '/').replace(/\/+$/, '');
  if (BARE_NAME.test(address)) address = `${address}.${CLOUD_DOMAIN}`;
  if (HOST.test(address) && !/^https?:\/\//.test(address)) {
    address = `${address.startsWith('localhost') ? 'http' : 'https'}://${address}`;
  }
  return address;
}
