import type { DeviceLocale, GetDeviceLocales } from './deviceLocales.types';

function readTag(tag: string): DeviceLocale {
  try {
    const { language, script = null, region = null } = new Intl.Locale(tag);
    return { languageCode: language, languageScriptCode: script, languageRegionCode: region };
  } catch {
    // A few old tags are valid in a browser's settings only.
    return { languageCode: tag.split('-')[0]!, languageScriptCode: null, languageRegionCode: null };
  }
}

// The library's own would also work out how each of them writes numbers, which takes the start some time.
export const getDeviceLocales: GetDeviceLocales = () =>
  (navigator.languages.length ? navigator.languages : [navigator.language]).filter(Boolean).map(readTag);
