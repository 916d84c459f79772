/*
 * Groups list rows under an optional heading, with a separate text for explanations. Headings and
 * explanations are looked up as translation keys unless told otherwise, and a text that is no key
 * is shown as it is. A heading is cut to one line, while an explanation wraps.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import { sharedStyles } from '../sharedStyles';
import { PADDING_HORIZONTAL } from './constants';

type SectionProps = { children: ReactNode; title?: string; translateTitle?: boolean };

/**
 * An empty title gives no heading at all. A `translateTitle` left out is passed on as undefined,
 * so the default of `ListHeader` applies.
 */
export const ListSection = memo(function ListSection({ children, title, translateTitle }: SectionProps) {
  return (
    <View style={styles.section}>
      {title ? <ListHeader title={title} translateTitle={translateTitle} /> : null}
      {children}
    </View>
  );
});

type HeaderProps = { title: string; translateTitle?: boolean };

export const ListHeader = memo(function ListHeader({ title, translateTitle = true }: HeaderProps) {
  const { infoText } = useColors();
  return (
    <View style={styles.header}>
      <Text
        accessibilityRole="header"
        numberOfLines={1}
        style={[sharedStyles.textRegular, styles.title, { color: infoText }]}
      >
        {translateTitle ? i18n.t(title, { defaultValue: title }) : title}
      </Text>
    </View>
  );
});

type InfoProps = { info: string; translateInfo?: boolean };

/** Explains the rows above it. */
export const ListInfo = memo(function ListInfo({ info, translateInfo = true }: InfoProps) {
  const { infoText } = useColors();
  return (
    <View style={styles.info}>
      <Text style={[sharedStyles.textRegular, styles.text, { color: infoText }]}>
        {translateInfo ? i18n.t(info, { defaultValue: info }) : info}
      </Text>
    </View>
  );
});

/**
 * The section has no horizontal padding, so the rows' backgrounds can reach its sides. Header and
 * info pad themselves by the same constant as the rows, which keeps their texts in line.
 */
const styles = StyleSheet.create({
  section: { marginVertical: 6 },
  header: { paddingTop: 12, paddingBottom: 8, paddingHorizontal: PADDING_HORIZONTAL },
  title: { fontSize: 16 },
  info: { paddingTop: 8, paddingHorizontal: PADDING_HORIZONTAL },
  text: { fontSize: 14 },
});
