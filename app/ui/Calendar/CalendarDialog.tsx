/*
 * Shows a month as a grid of days and hands a pressed day to onChoose. The month in view is the
 * dialog's own state, begun from the given date and moved by the arrows, while the chosen day
 * stays with the caller. A press on a day therefore neither marks it nor closes the dialog until
 * the caller acts.
 */
import dayjs, { type Dayjs } from 'dayjs';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { i18n } from '@/i18n';
import { useColors } from '@/theme';

import { CustomIcon } from '../CustomIcon';
import { Dialog } from '../Dialog';
import { sharedStyles } from '../sharedStyles';
import { Touchable } from '../Touchable';

const WEEK = [0, 1, 2, 3, 4, 5, 6];
/**
 * A month of 31 days that begins on the last day of a week fills 1 + 28 + 2 cells and so touches
 * six weeks. Drawing six for shorter months too keeps the dialog's height the same.
 */
const WEEKS = [0, 1, 2, 3, 4, 5];

type Props = {
  /** Today when left out. */
  date?: Date;
  onChoose: (date: Date) => void;
  onClose: () => void;
};

/**
 * Worded by the platform for i18n.locale, whereas the short names of the weekdays come from dayjs
 * and its own locale.
 */
const nameOfMonth = (month: Dayjs) =>
  month.toDate().toLocaleDateString(i18n.locale, { year: 'numeric', month: 'long' });

/** A month from which a day is picked. */
export function CalendarDialog({ date, onChoose, onClose }: Props) {
  const { titleText } = useColors();
  // Set once: a later date marks another day but does not turn the page.
  const [month, setMonth] = useState(() => dayjs(date).startOf('month'));
  // Usually lies in the month before: if weeks begin on Sunday and the month on a Wednesday, this
  // is three days earlier.
  const first = month.startOf('week');

  // Each arrow gets the month it leads to instead of a count, so that its label can name that
  // month.
  const step = (count: number, unit: 'month' | 'year') => (
    <Step to={month.add(count, unit)} isBack={count < 0} isDouble={unit === 'year'} onPress={setMonth} />
  );

  return (
    <Dialog label={nameOfMonth(month)} onClose={onClose} style={styles.box} testID="calendar">
      <View style={styles.row}>
        {step(-1, 'year')}
        {step(-1, 'month')}
        <Text
          accessibilityLiveRegion="polite"
          style={[sharedStyles.textSemibold, styles.title, { color: titleText }]}
        >
          {nameOfMonth(month)}
        </Text>
        {step(1, 'month')}
        {step(1, 'year')}
      </View>
      <View style={styles.row} aria-hidden>
        {WEEK.map((day) => (
          <WeekDay key={day} day={first.add(day, 'day')} />
        ))}
      </View>
      {WEEKS.map((week) => (
        <View key={week} style={styles.row}>
          {WEEK.map((day) => (
            <Day
              key={day}
              day={first.add(week * 7 + day, 'day')}
              month={month}
              chosen={date}
              onPress={onChoose}
            />
          ))}
        </View>
      ))}
    </Dialog>
  );
}

type StepProps = { to: Dayjs; isBack: boolean; isDouble: boolean; onPress: (month: Dayjs) => void };

function Step({ to, isBack, isDouble, onPress }: StepProps) {
  const { controlText } = useColors();
  // One glyph serves all four arrows: mirrored it points back, and drawn twice it stands for a
  // year.
  const icon = <CustomIcon name="chevron-right" size={20} color={controlText} style={styles.chevron} />;
  return (
    <Touchable
      onPress={() => onPress(to)}
      accessibilityLabel={nameOfMonth(to)}
      style={[styles.cell, styles.step, isBack && { transform: [{ scaleX: -1 }] }]}
      testID={`calendar-${isBack ? 'previous' : 'next'}-${isDouble ? 'year' : 'month'}`}
    >
      {icon}
      {isDouble && icon}
    </Touchable>
  );
}

function WeekDay({ day }: { day: Dayjs }) {
  const { infoText } = useColors();
  return (
    <View style={[styles.cell, styles.weekDay]}>
      <Text style={[sharedStyles.textRegular, styles.small, { color: infoText }]}>{day.format('dd')}</Text>
    </View>
  );
}

type DayProps = { day: Dayjs; month: Dayjs; chosen?: Date; onPress: (date: Date) => void };

function Day({ day, month, chosen, onPress }: DayProps) {
  const { tintColor, buttonText, titleText, auxiliaryText } = useColors();
  // A missing date has to be ruled out first, because dayjs reads undefined as now and today would
  // look chosen.
  const isChosen = chosen !== undefined && day.isSame(chosen, 'day');
  const isToday = day.isSame(dayjs(), 'day');
  const isOutside = !day.isSame(month, 'month');
  // The first match wins: a chosen day needs the colour that shows on its filled circle, even if
  // it is today, and today keeps its tint outside the month as well.
  const color = isChosen ? buttonText : isToday ? tintColor : isOutside ? auxiliaryText : titleText;
  // The date handed over is the local start of that day; a time of day in the given date is not
  // carried along.
  return (
    <Touchable
      onPress={() => onPress(day.toDate())}
      accessibilityLabel={day.toDate().toLocaleDateString(i18n.locale, { dateStyle: 'full' })}
      accessibilityState={{ selected: isChosen }}
      style={styles.cell}
      testID={`calendar-day-${day.format('YYYY-MM-DD')}`}
    >
      <View style={[styles.day, isChosen && { backgroundColor: tintColor }]}>
        <Text
          style={[isToday ? sharedStyles.textSemibold : sharedStyles.textRegular, styles.text, { color }]}
        >
          {day.date()}
        </Text>
      </View>
    </Touchable>
  );
}

/**
 * Seven cells make a row of 308 points. The four arrows above take 176 of them, which leaves 132
 * for the month's name.
 */
const CELL = 44;

const styles = StyleSheet.create({
  box: { width: 'auto', padding: 5 },
  row: { flexDirection: 'row', alignItems: 'center' },
  cell: { width: CELL, height: CELL, alignItems: 'center', justifyContent: 'center', borderRadius: 4 },
  step: { flexDirection: 'row' },
  chevron: { marginHorizontal: -5 },
  title: { flex: 1, fontSize: 16, textAlign: 'center' },
  weekDay: { height: 28 },
  small: { fontSize: 12 },
  day: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  text: { fontSize: 16 },
});
