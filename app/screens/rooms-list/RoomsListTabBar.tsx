import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useAppDispatch, useAppSelector } from '@/store';
import { setTabSelecteIndex } from '@/store/actions/rooms';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { barColors } from './barColors';
import { type TabName, TABS } from './roomTabs';
import { UnreadNumberBadge } from './UnreadNumberBadge';

const LOOKS: Record<TabName, { label: string; icon: GlyphName }> = {
  direct: { label: '个人消息', icon: 'user' },
  teams: { label: '群消息', icon: 'teams' },
  channels: { label: '项目组', icon: 'channel-public' },
  discussions: { label: '讨论组', icon: 'discussions' },
};

/** Chooses which rooms are listed. */
export function RoomsListTabBar() {
  const { tintColor, controlText } = useColors();
  const dispatch = useAppDispatch();
  const selected = useAppSelector((state) => state.rooms.tabSelectIndex);

  return (
    <View style={styles.bar} accessibilityRole="tablist">
      {TABS.map((tab, index) => {
        const { label, icon } = LOOKS[tab];
        const isSelected = index === selected;
        const color = isSelected ? tintColor : controlText;
        return (
          <Fragment key={tab}>
            {index > 0 ? <View style={styles.divider} /> : null}
            <Touchable
              accessibilityRole="tab"
              accessibilityLabel={label}
              aria-selected={isSelected}
              onPress={() => dispatch(setTabSelecteIndex(index))}
              style={styles.tab}
              pressedStyle={null}
            >
              <CustomIcon name={icon} size={14} color={color} style={styles.icon} />
              <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.label, { color }]}>
                {label}
              </Text>
              <UnreadNumberBadge type={tab} />
            </Touchable>
          </Fragment>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: barColors.line,
  },
  divider: { width: 1, height: 25, backgroundColor: barColors.line },
  tab: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    // Keeps the label clear of the badge.
    paddingTop: 6,
    // The neighbours would hide a focus ring drawn outside.
    outlineOffset: -2,
  },
  icon: { marginEnd: 2 },
  label: { fontSize: 12 },
});
