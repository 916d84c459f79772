import { memo, type ReactNode } from 'react';
import { type ColorValue, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';

import { CustomIcon } from '../CustomIcon';
import { sharedStyles } from '../sharedStyles';
import { type Choice, Touchable } from '../Touchable';
import { BASE_HEIGHT, ICON_SIZE, PADDING_HORIZONTAL } from './constants';
import { ListIcon } from './ListIcon';

type ContentProps = {
  title: string;
  subtitle?: string;
  disabled?: boolean;
  left?: () => ReactNode;
  right?: (() => ReactNode) | null;
  /** In place of `right`: a switch or the like that bears the title as its name, which is then said only once. */
  control?: () => ReactNode;
  /** For a row that is chosen by a press. A mark shows it at the end unless something else stands there, or null. */
  choice?: Choice;
  /** Of the title. */
  color?: ColorValue;
  translateTitle?: boolean;
  translateSubtitle?: boolean;
  /** A chevron: the row leads somewhere. */
  showActionIndicator?: boolean;
  alert?: boolean;
  /** Small warning text; needs `right` or `showActionIndicator` beside it. */
  rightInfo?: string;
  testID?: string;
};

export type ListItemProps = ContentProps & {
  /** Called with `title` as it was given. */
  onPress?: (title: string) => void;
  backgroundColor?: ColorValue;
  underlayColor?: ColorValue;
};

/** One row of a settings-like list. */
export const ListItem = memo(function ListItem({
  onPress,
  backgroundColor,
  underlayColor,
  ...content
}: ListItemProps) {
  const colors = useColors();
  const background = { backgroundColor: backgroundColor ?? colors.backgroundColor };

  if (!onPress) {
    return (
      <View style={background}>
        <Content {...content} />
      </View>
    );
  }
  return (
    <Touchable
      onPress={() => onPress(content.title)}
      disabled={content.disabled}
      choice={content.choice}
      style={[styles.row, background]}
      pressedStyle={{ backgroundColor: underlayColor ?? colors.bannerBackground }}
    >
      <Content {...content} />
    </Touchable>
  );
});

function Content({
  title,
  subtitle,
  disabled = false,
  left,
  choice,
  control,
  right = control,
  color,
  translateTitle = true,
  translateSubtitle = true,
  showActionIndicator = false,
  alert = false,
  rightInfo,
  testID,
}: ContentProps) {
  const colors = useColors();
  const { fontScale } = useDimensions();
  const isMarked = right === undefined && choice?.checked;

  return (
    <View
      testID={testID}
      style={[styles.content, { minHeight: BASE_HEIGHT * fontScale }, disabled && styles.disabled]}
    >
      {left ? <View style={styles.left}>{left()}</View> : null}
      <View style={[styles.texts, !subtitle && styles.words]}>
        <View style={styles.titleLine}>
          <Text
            aria-hidden={!!control}
            // The app's own words are read to their end; names may be of any length.
            numberOfLines={translateTitle && !subtitle ? 2 : 1}
            style={[sharedStyles.textRegular, styles.title, { color: color ?? colors.titleText }]}
          >
            {translateTitle ? i18n.t(title, { defaultValue: title }) : title}
          </Text>
          {alert ? (
            <CustomIcon name="info" size={ICON_SIZE} color={colors.dangerColor} style={styles.alert} />
          ) : null}
        </View>
        {subtitle ? (
          <Text
            numberOfLines={1}
            style={[sharedStyles.textRegular, styles.subtitle, { color: colors.auxiliaryText }]}
          >
            {translateSubtitle ? i18n.t(subtitle, { defaultValue: subtitle }) : subtitle}
          </Text>
        ) : null}
      </View>
      {right || isMarked || showActionIndicator ? (
        <View style={styles.right}>
          {right?.()}
          {isMarked ? <ListIcon name="check" color={colors.tintColor} /> : null}
          {rightInfo ? (
            <Text style={[sharedStyles.textRegular, styles.rightInfo, { color: colors.dangerColor }]}>
              {rightInfo}
            </Text>
          ) : null}
          {showActionIndicator ? <ListIcon name="chevron-right" /> : null}
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  // The rows around would hide a focus ring drawn outside.
  row: { outlineOffset: -2 },
  content: {
    width: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: PADDING_HORIZONTAL,
  },
  disabled: { opacity: 0.3 },
  left: { paddingEnd: PADDING_HORIZONTAL },
  texts: { flex: 1, justifyContent: 'center' },
  words: { paddingVertical: 6 },
  titleLine: { flexDirection: 'row', alignItems: 'center' },
  // Some scripts' fonts have lines so tall that two of them would leave the row.
  title: { flexShrink: 1, fontSize: 16, lineHeight: 22 },
  alert: { paddingStart: 4 },
  subtitle: { fontSize: 14, lineHeight: 19 },
  right: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingStart: PADDING_HORIZONTAL,
  },
  rightInfo: { fontSize: 10 },
});
