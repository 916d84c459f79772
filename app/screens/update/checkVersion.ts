import { inTime } from '@/client/rest';
import { WEB_BASE_DOMAIN } from '@/platform/buildSettings';
import { device } from '@/platform/device';

export type Update = {
  version: string;
  /** Where its package is. */
  url: string;
  isForced: boolean;
  notes: string;
};

/** A number to compare versions by. Of a text that is no version it is NaN, which no comparison finds greater. */
export function getVersionCount(version: string): number {
  const parts = version.split('.');
  if (parts.length < 2 || !parts.every((part) => /^\s*\d*\s*$/.test(part))) return NaN;
  const [major = 0, minor = 0, patch = 0] = parts.map(Number);
  return 10000 * major + 100 * minor + (parts.length === 3 ? patch : 0);
}

/** A package loaded in the clear could be anybody's; from this machine it goes over no network. */
function isSafe(address: string): boolean {
  const { protocol, hostname } = new URL(address);
  return protocol === 'https:' || (protocol === 'http:' && hostname === 'localhost');
}

/** Asks the operator's web site for an app newer than this one. */
export async function checkVersion(): Promise<Update | undefined> {
  const { versionCode, downloadUrl, forceUpdate, versionInfo } = await inTime(async (signal) => {
    const response = await fetch(`${WEB_BASE_DOMAIN}app-version.php`, { signal });
    return response.json();
  });
  if (typeof versionCode !== 'string') return undefined;
  if (!(getVersionCount(versionCode) > getVersionCount(device.getVersion))) return undefined;
  if (!isSafe(downloadUrl)) throw new Error('Refused an update that is not offered over https');
  return {
    version: versionCode,
    url: downloadUrl,
    isForced: !!forceUpdate,
    notes: typeof versionInfo === 'string' ? versionInfo : '',
  };
}
