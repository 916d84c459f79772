import dayjs from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat';
import calendar from 'dayjs/plugin/calendar';
import localizedFormat from 'dayjs/plugin/localizedFormat';

import i18n from '@/i18n';

// Administrators may write their time format with it, such as "Do".
dayjs.extend(advancedFormat);
dayjs.extend(calendar);
dayjs.extend(localizedFormat);

type Formats = { today: string; yesterday: string; lastWeek: string; other: string };

/** A clock that runs fast dates news into tomorrow; it then shows as any distant date. */
const formatCalendar = (date: Date | number, { today, yesterday, lastWeek, other }: Formats) =>
  dayjs(date).calendar(null, {
    sameDay: today,
    lastDay: yesterday,
    lastWeek,
    nextDay: other,
    nextWeek: other,
    sameElse: other,
  });

/** Brackets keep the date library from reading letters of the word as parts of a date. */
const yesterday = () => `[${i18n.t('Yesterday')}]`;

/** As short as a list needs it: the time of day, "yesterday", a weekday or a date. */
export const formatDate = (date: Date | number) =>
  formatCalendar(date, { today: 'LT', yesterday: yesterday(), lastWeek: 'dddd', other: 'L' });

/** With the time of day for all of the last week. */
export const formatDateThreads = (date: Date | number) =>
  formatCalendar(date, {
    today: 'LT',
    yesterday: `${yesterday()} LT`,
    lastWeek: 'dddd LT',
    other: 'LL',
  });

export const capitalize = (text: unknown) =>
  typeof text === 'string' ? text.charAt(0).toUpperCase() + text.slice(1) : '';

/** The day in full. */
export const formatDay = (date: Date | number) => dayjs(date).format('LL');

/** In the way that the server's administrator chose for messages. */
export const formatMessageTime = (date: Date | number, format?: string | null) =>
  dayjs(date).format(format || 'LT');
