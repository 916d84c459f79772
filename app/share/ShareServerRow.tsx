/*
 * Draws one server as a pressable row: its icon, its name and, below that, its address. The
 * colours come from the theme at each render and the measures from the fixed styles. The row keeps
 * no state: the press goes to the caller, who also says through `hasCheck` whether the row is one
 * of a choice and whether it is the chosen one.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';

import type { ServerRecord } from '@/database';
import { plainAddress } from '@/lib/nameServer';
import { useColors } from '@/theme';
import { CheckMark } from '@/ui/MultiSelect/CheckMark';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

/**
 * Has to hold both the icon of 44, which leaves 6 above and below, and the two lines of text, 24 +
 * 21 = 45.
 */
const ROW_HEIGHT = 56;

/**
 * Stands in for a server without an icon, and also fills the place while an icon is still loading.
 */
const LOGO = require('@/static/images/logo.png') as number;

type Props = {
  /**
   * `id` is the server's address. Where `name` is empty, that address appears on both lines.
   */
  item: Pick<ServerRecord, 'id' | 'name' | 'iconURL'>;
  /**
   * Left out, the row is a plain button. With true or false it is announced as a radio button, so
   * false is not the same as undefined.
   */
  onPress: () => void;
  /** Where one is chosen. */ hasCheck?: boolean;
};

/** A server that things can be sent to. */
export function ShareServerRow({ item: { id, name, iconURL }, onPress, hasCheck }: Props) {
  const { backgroundColor, bannerBackground, titleText, auxiliaryText } = useColors();
  return (
    <Touchable
      onPress={onPress}
      choice={hasCheck === undefined ? undefined : { role: 'radio', checked: hasCheck }}
      style={[styles.row, { backgroundColor }]}
      pressedStyle={{ backgroundColor: bannerBackground }}
      testID={`rooms-list-header-server-${id}`}
    >
      <Image
        source={iconURL || LOGO}
        placeholder={LOGO}
        placeholderContentFit="contain"
        contentFit="contain"
        priority="high"
        accessibilityLabel=""
        style={styles.icon}
      />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[sharedStyles.textSemibold, styles.name, { color: titleText }]}>
          {name || plainAddress(id)}
        </Text>
        <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.address, { color: auxiliaryText }]}>
          {plainAddress(id)}
        </Text>
      </View>
      {hasCheck ? <CheckMark /> : null}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingEnd: 12 },
  icon: { width: 44, height: 44, borderRadius: 4, marginHorizontal: 12 },
  texts: { flex: 1, justifyContent: 'center' },
  name: { fontSize: 18, lineHeight: 24 },
  address: { fontSize: 16, lineHeight: 21 },
});
