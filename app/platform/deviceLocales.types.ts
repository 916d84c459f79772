/** A language of the device: its code, and its script and region where they are named. */
export type DeviceLocale = {
  languageCode: string | null;
  languageScriptCode: string | null;
  languageRegionCode: string | null;
};

/** The most preferred one first. */
export type GetDeviceLocales = () => DeviceLocale[];
