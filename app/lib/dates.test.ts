/*
 * Fixes the clock and the language, then compares the short and the long form of dates around the
 * borders between today, yesterday, the last week and anything further off.
 */
import { setLanguage } from '@/i18n';

import { formatDate, formatDateThreads, formatMessageTime } from './dates';

beforeAll(() => {
  jest.useFakeTimers({ now: new Date(2024, 4, 16, 15, 30) }); // A Thursday.
  setLanguage('zh-CN');
});
afterAll(() => jest.useRealTimers());

// Days count from the start of today, not back from 15:30: 10 May 00:01 is still within six days,
// while 9 May 23:59 just misses.
it.each([
  ['earlier today', new Date(2024, 4, 16, 9, 5), '09:05', '09:05'],
  ['just after yesterday began', new Date(2024, 4, 15, 0, 1), '昨天', '昨天 00:01'],
  ['three days ago', new Date(2024, 4, 13, 12), '星期一', '星期一 12:00'],
  ['six days ago, just after midnight', new Date(2024, 4, 10, 0, 1), '星期五', '星期五 00:01'],
  ['seven days ago', new Date(2024, 4, 9, 23, 59), '2024/05/09', '2024年5月9日'],
  ['tomorrow, by another clock', new Date(2024, 4, 17, 0, 1), '2024/05/17', '2024年5月17日'],
])('%s', (_, date, short, long) => {
  expect([formatDate(date), formatDateThreads(date)]).toEqual([short, long]);
});

it('writes a time as the administrator chose it', () => {
  expect(formatMessageTime(new Date(2024, 7, 28, 9, 5), 'MMM Do, LT')).toBe('8月 28日, 09:05');
});
