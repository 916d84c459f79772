import { Platform } from 'react-native';

/** Whether the app may use encryption, files and the microphone. Only a browser ever refuses them. */
export const isSecureContext: boolean = true;

/** Hosts of the network at hand: names without a dot, ".local", and the addresses kept for such networks. */
const LOCAL_HOST = /^[^.]+$|\.local$|^(10|127|169\.254|192\.168|172\.(1[6-9]|2\d|3[01]))\.[\d.]+$/i;

/**
 * Whether the system lets a released app reach the server by https alone. iOS makes an exception for the local network,
 * Android makes none. Debug builds may do more, so ask only once a connection has failed.
 */
export function needsEncryption(server: string): boolean {
  const [, host] = /^http:\/\/([^/:]+|\[[^\]]*\])/i.exec(server) ?? [];
  return host !== undefined && !(Platform.OS === 'ios' && LOCAL_HOST.test(host));
}
