/*
 * Goes through the device's languages in their order and takes the first that fits an offered tag.
 * It answers undefined when none does, so the caller needs a fallback.
 */
import { getDeviceLocales } from '@/platform/deviceLocales';
import type { DeviceLocale } from '@/platform/deviceLocales.types';

const TRADITIONAL_CHINESE_REGIONS = ['TW', 'HK', 'MO'];

/**
 * A script outweighs the region: `zh-Hans-HK` is simplified, `zh-HK` traditional.
 */
const isTraditionalChinese = ({ languageScriptCode, languageRegionCode }: DeviceLocale): boolean =>
  languageScriptCode
    ? languageScriptCode === 'Hant'
    : TRADITIONAL_CHINESE_REGIONS.includes(languageRegionCode ?? '');

const matchLocale = (locale: DeviceLocale, offered: readonly string[]): string | undefined => {
  const { languageCode, languageRegionCode } = locale;
  if (!languageCode) return undefined;
  if (languageCode === 'zh') {
    const tag = isTraditionalChinese(locale) ? 'zh-TW' : 'zh-CN';
    // Chinese never falls back to the other script.
    return offered.find((value) => value === tag);
  }
  // `en-GB` looks for that very tag, then for the first offered one whose language is `en`.
  return (
    offered.find((value) => value === `${languageCode}-${languageRegionCode}`) ??
    offered.find((value) => value.split('-')[0] === languageCode)
  );
};

/** The offered language that suits the device's preferred languages best, the most preferred one first. */
export const findDeviceLanguage = (offered: readonly string[]): string | undefined => {
  for (const locale of getDeviceLocales()) {
    const match = matchLocale(locale, offered);
    if (match) return match;
  }
  return undefined;
};
