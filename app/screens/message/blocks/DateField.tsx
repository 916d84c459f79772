/*
 * Lets the user pick a day and reports it as a `YYYY-MM-DD` string. In a form it is a box that
 * shows the day; elsewhere it is a button that keeps the placeholder as its title. Both open the
 * same calendar. The only state here is whether the calendar is open: a chosen day goes out
 * through `onChange` and shows once it comes back as `value`.
 */
import dayjs from 'dayjs';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { CalendarDialog } from '@/ui/Calendar';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  /** As the app wrote it: "YYYY-MM-DD" is a day here, not at Greenwich. */
  value: unknown;
  placeholder: string;
  inForm: boolean;
  hasError: boolean;
  isLoading: boolean;
  accessibilityLabel?: string;
  onChange: (value: string) => void;
  onLongPress?: () => void;
  testID: string;
};

/**
 * Without the check of the type, an absent value would become today, because `dayjs(undefined)` is
 * the present moment. Text that is no date also gives undefined, and the box then shows the
 * placeholder.
 */
function toDate(value: unknown): Date | undefined {
  const date = typeof value === 'string' || typeof value === 'number' ? dayjs(value) : undefined;
  return date?.isValid() ? date.toDate() : undefined;
}

export function DateField({ value, placeholder, inForm, hasError, isLoading, onChange, ...field }: Props) {
  const { backgroundColor, separatorColor, dangerColor, titleText, auxiliaryText } = useColors();
  const [isOpen, setOpen] = useState(false);
  const date = toDate(value);
  const open = () => setOpen(true);

  // Closes the calendar first, so it goes away even if the day is the same and nothing is
  // reported. The comparison is between strings: a value in another form, such as a number,
  // differs from any formatted day, so the choice is reported.
  const choose = (chosen: Date) => {
    setOpen(false);
    const day = dayjs(chosen).format('YYYY-MM-DD');
    if (day !== value) onChange(day);
  };

  return (
    <>
      {inForm ? (
        <Touchable
          {...field}
          onPress={open}
          style={[styles.box, { backgroundColor, borderColor: hasError ? dangerColor : separatorColor }]}
        >
          <Text
            numberOfLines={1}
            style={[
              sharedStyles.textRegular,
              styles.text,
              { color: hasError ? dangerColor : date ? titleText : auxiliaryText },
            ]}
          >
            {date?.toLocaleDateString(i18n.locale) ?? placeholder}
          </Text>
          <CustomIcon name="calendar" size={20} color={hasError ? dangerColor : auxiliaryText} />
        </Touchable>
      ) : (
        <Button {...field} title={placeholder} loading={isLoading} onPress={open} style={styles.button} />
      )}
      {isOpen && <CalendarDialog date={date} onChoose={choose} onClose={() => setOpen(false)} />}
    </>
  );
}

const styles = StyleSheet.create({
  box: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingStart: 14,
    paddingEnd: 16,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 4,
  },
  text: { flex: 1, fontSize: 16, lineHeight: 22 },
  button: { minHeight: 44, marginBottom: 0 },
});
