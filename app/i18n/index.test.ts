/*
 * Checks how the language engine picks, loads and switches languages and looks up texts. `start`
 * sets the mocked device languages and loads fresh modules, so each test has its own engine and
 * date library; only the mocked direction lives outside them and is reset before each test.
 * `startWithArabic` adds a table that arrives when the test resolves it, which makes the moments
 * before, during and after a switch visible.
 */
import type * as I18n from '.';

/**
 * Jest moves the `jest.mock` calls to the top and lets their factories use outer variables only if
 * the names begin with `mock`. The arrows there read them at each call, so later changes count.
 */
let mockDeviceLocales: object[] = [];
let mockRtl = false;
const mockSetDirection = jest.fn((rtl: boolean) => {
  mockRtl = rtl;
});

jest.mock('@/platform/deviceLocales', () => ({ getDeviceLocales: () => mockDeviceLocales }));
jest.mock('@/platform/layoutDirection', () => ({
  layoutDirection: { isRTL: () => mockRtl, set: (rtl: boolean) => mockSetDirection(rtl), begin() {} },
}));

/** Loads the engine afresh, as the app's start does, on a device with these preferred languages. */
const start = (...tags: string[]): typeof I18n & { dateLocale: () => string } => {
  // Has to be set before the engine loads, which picks its first language then. `zh-Hant-HK` gives
  // `zh`, `Hant` and `HK`; plain `zh` leaves script and region undefined.
  mockDeviceLocales = tags.map((languageTag) => {
    const { language, script, region } = new Intl.Locale(languageTag);
    return { languageTag, languageCode: language, languageScriptCode: script, languageRegionCode: region };
  });
  jest.resetModules();
  const engine = jest.requireActual<typeof I18n>('.');
  // Required after the reset, so that it is the same instance the fresh engine sets the locale of.
  const dayjs = jest.requireActual<typeof import('dayjs')>('dayjs');
  return { ...engine, dateLocale: () => dayjs.locale() };
};

/** Lets tables load that need no network. */
const settle = () => new Promise(setImmediate);

/** A Chinese device, and a language whose table comes when the test says so. */
const startWithArabic = () => {
  const engine = start('zh-CN');
  let resolve: (table: object) => void = () => {};
  const table = new Promise<object>((done) => (resolve = done));
  const file = jest.fn(() => table);
  // Replaces the loader on this engine's own list, which the next `start` makes anew.
  Object.assign(
    engine.LANGUAGES.find(({ value }) => value === 'ar')!,
    { file },
  );
  // Makes the Arabic dates known without switching to them, so the test waits for nothing but the
  // table.
  jest.requireActual('dayjs/locale/ar');
  return { ...engine, arabic: { file, resolve } };
};

beforeEach(() => {
  mockRtl = false;
  // Forgets the calls but keeps the function that sets `mockRtl`.
  mockSetDirection.mockClear();
});

describe('start', () => {
  test.each([
    [['zh-Hans-CN'], 'zh-CN'],
    [['zh-Hans-HK'], 'zh-CN'],
    [['zh-Hant-HK'], 'zh-TW'],
    [['zh-TW'], 'zh-TW'],
    [['zh'], 'zh-CN'],
    [['en-GB', 'zh-TW'], 'en'],
    [['eo', 'zh-Hant-TW'], 'zh-TW'],
    [['eo'], 'zh-CN'],
    [[], 'zh-CN'],
  ])('a device that prefers %j shows %s', async (tags, language) => {
    const { i18n } = start(...tags);
    // Some languages fetch their table first, and the locale changes only after that.
    await settle();
    expect(i18n.locale).toBe(language);
  });

  test('leaves direction and date locale alone on an English device', () => {
    const { i18n, dateLocale } = start('en-US');
    expect(i18n.t('Alert')).toBe('通知');
    expect(dateLocale()).toBe('en');
    expect(mockSetDirection).not.toHaveBeenCalled();
  });
});

describe('setLanguage', () => {
  test.each([
    ['ZH-tw', 'zh-TW', 'zh-tw'],
    ['EN', 'en', 'en'],
    ['zh', 'zh-CN', 'zh-cn'],
    ['en-US', 'zh-CN', 'zh-cn'],
    ['eo', 'zh-CN', 'zh-cn'],
  ])('%s applies %s', async (tag, language, expectedDateLocale) => {
    // Starts from another language than the expected one, or a switch that did nothing would pass.
    // Case is ignored, but `en-US` falls to `zh-CN`: unlike a device's language, a tag set here
    // isn't shortened to `en`.
    const { i18n, setLanguage, dateLocale } = start(language === 'en' ? 'zh-CN' : 'en');
    await setLanguage(tag);
    expect(i18n.locale).toBe(language);
    expect(dateLocale()).toBe(expectedDateLocale);
  });

  test.each(['', undefined, null, 'zh-TW'])('%j changes nothing under zh-TW', async (tag) => {
    const { i18n, setLanguage } = start('en');
    await setLanguage('zh-TW');
    const { translations } = i18n;
    mockSetDirection.mockClear();
    await setLanguage(tag);
    expect(i18n.locale).toBe('zh-TW');
    // The very same object, so nothing was put together again.
    expect(i18n.translations).toBe(translations);
    expect(mockSetDirection).not.toHaveBeenCalled();
  });

  test('texts, direction and dates change together when the table is there', async () => {
    const { i18n, setLanguage, dateLocale, arabic } = startWithArabic();
    const before = i18n.translations;
    const switched = setLanguage('ar');
    // Gives whatever could run ahead of the table time to do so; texts, dates and direction must
    // still be the old ones.
    await settle();
    expect([i18n.locale, i18n.t('Alert'), dateLocale()]).toEqual(['zh-CN', '通知', 'zh-cn']);
    expect(mockSetDirection).not.toHaveBeenCalledWith(true);

    arabic.resolve({ Alert: 'تنبيه' });
    await switched;
    expect([i18n.locale, i18n.t('Alert'), dateLocale()]).toEqual(['ar', 'تنبيه', 'ar']);
    expect(i18n.isRTL).toBe(true);
    // A switch makes a new set of tables and leaves the one handed out earlier as it was.
    expect(Object.keys(before)).toEqual(['en', 'zh-CN']);

    // A loaded language needs no waiting.
    void setLanguage('zh-CN');
    expect(i18n.locale).toBe('zh-CN');
    expect(i18n.isRTL).toBe(false);
    void setLanguage('ar');
    // Nothing is awaited, so a table that was loaded once must apply within the call itself.
    expect(i18n.locale).toBe('ar');
    expect(arabic.file).toHaveBeenCalledTimes(1);
  });

  // `zh-CN` is still current while Arabic loads, yet choosing it again has to count as the newer
  // choice.
  test.each(['zh-CN', 'en', 'zh-TW'])('a late table gives way to the newer choice of %s', async (newer) => {
    const { i18n, setLanguage, arabic } = startWithArabic();
    const late = setLanguage('ar');
    await setLanguage(newer);
    arabic.resolve({});
    await late;
    expect(i18n.locale).toBe(newer);
    expect(mockSetDirection).not.toHaveBeenCalledWith(true);
  });

  test('a failed fetch leaves the language, and the next choice fetches again', async () => {
    const { i18n, setLanguage, dateLocale, arabic } = startWithArabic();
    // Only the first call fails. The second gets the usual promise, provided the engine hasn't
    // kept the failed one.
    arabic.file.mockRejectedValueOnce(new Error('offline'));
    await expect(setLanguage('ar')).rejects.toThrow('offline');
    expect([i18n.locale, dateLocale(), i18n.isRTL]).toEqual(['zh-CN', 'zh-cn', false]);
    arabic.resolve({});
    await setLanguage('ar');
    expect(i18n.locale).toBe('ar');
  });
});

describe('t', () => {
  test('answers from the current table, then from the Chinese one', async () => {
    const { i18n, setLanguage } = start('en');
    await setLanguage('zh-TW');
    expect(i18n.t('Channels')).toBe('频道');
    expect(i18n.t('N_channels', { n: 3 })).toBe('3 频道');
    expect(i18n.t('project_for_capital')).toBe('找资金');
    // Stands beside "回复" in a message's menu.
    expect(i18n.t('Report')).toBe('举报');
  });

  test('fills placeholders as they are given', () => {
    const { t } = start('en').i18n;
    expect(t('Seconds', { second: 5, defaultValue: 'Seconds' })).toBe('5 秒');
    // Zero is a value to fill in, not a missing one.
    expect(t('Seconds', { second: 0 })).toBe('0 秒');
    // `$&` has a meaning of its own in a replacement string, and the other name looks like a
    // placeholder; both must come out as given.
    expect(t('User_muted_by', { userMuted: '$&', userBy: '{{userMuted}}' })).toBe(
      '用户 $& 被 {{userMuted}} 静音',
    );
    expect(t('Hide_type_messages', { type: '欢迎' })).toBe('隐藏 "欢迎" 信息');
    expect(t('Receive_notifications_from', { name: undefined })).toBe('接受来自的消息推送');
    expect(t('Receive_notifications_from')).toBe('接受来自的消息推送');
  });

  test('answers an unknown key with the default value, else with the key', () => {
    const { t } = start('en').i18n;
    expect(t('Chrome', { defaultValue: 'Google Chrome' })).toBe('Google Chrome');
    // Plain objects inherit `toString`, so a lookup that isn't limited to a table's own keys would
    // find a function.
    expect(t('toString', { defaultValue: '' })).toBe('');
    // @ts-expect-error A literal that no table holds fails the type check.
    expect(t('Chrome')).toBe('Chrome');
  });
});

test('isRTL takes exact tags only', () => {
  const { isRTL } = start('en');
  // `AR` fails here although `setLanguage` takes tags in any case.
  expect(['ar', 'fa', 'AR', 'zh-CN', undefined].map(isRTL)).toEqual([true, true, false, false, false]);
});
