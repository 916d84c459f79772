/*
 * Draws a centred row of text links, with a heading above it or, through Links, without one. The
 * caller supplies titles and handlers, and nothing here knows where a link leads. The row wraps
 * when the links don't fit on one line.
 */
import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

/**
 * Titles double as React keys, so they must differ within one row.
 */
type Props = { links: { title: string; onPress: () => void; testID?: string }[] };

/** The ways to the other logins, at the end of a login screen. */
export function OtherLogins({ title = '其它登录方式', links }: Props & { title?: string }) {
  const { auxiliaryText } = useColors();
  return (
    <View style={styles.container}>
      <Text style={[sharedStyles.textRegular, styles.text, { color: auxiliaryText }]}>{title}</Text>
      <Links links={links} />
    </View>
  );
}

/**
 * Puts a bar before each link but the first, so three links get two bars and a single link none.
 * Whatever a link holds besides its title is passed on to the Touchable.
 */
export function Links({ links }: Props) {
  const { auxiliaryText, actionTintColor } = useColors();
  return (
    <View style={styles.row}>
      {links.map(({ title, ...link }, index) => (
        <Fragment key={title}>
          {index > 0 && (
            <Text style={[sharedStyles.textRegular, styles.text, { color: auxiliaryText }]}>|</Text>
          )}
          <Touchable accessibilityRole="link" style={styles.link} {...link}>
            <Text style={[sharedStyles.textSemibold, styles.text, { color: actionTintColor }]}>{title}</Text>
          </Touchable>
        </Fragment>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { alignItems: 'center', marginTop: 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
  text: { fontSize: 13, lineHeight: 20 },
  link: { height: 44, paddingHorizontal: 12, justifyContent: 'center' },
});
