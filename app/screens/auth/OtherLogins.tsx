import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = { title?: string; links: { title: string; onPress: () => void; testID?: string }[] };

/** The ways to the other logins, at the end of a login screen. */
export function OtherLogins({ title = '其它登录方式', links }: Props) {
  const { auxiliaryText, actionTintColor } = useColors();
  const plain = [sharedStyles.textRegular, styles.text, { color: auxiliaryText }];
  return (
    <View style={styles.container}>
      <Text style={plain}>{title}</Text>
      <View style={styles.row}>
        {links.map(({ title: name, ...link }, index) => (
          <Fragment key={name}>
            {index > 0 && <Text style={plain}>|</Text>}
            <Touchable accessibilityRole="link" style={styles.link} {...link}>
              <Text style={[sharedStyles.textSemibold, styles.text, { color: actionTintColor }]}>{name}</Text>
            </Touchable>
          </Fragment>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  container: { alignItems: 'center', marginTop: 16 },
  row: { flexDirection: 'row', alignItems: 'center' },
  text: { fontSize: 13, lineHeight: 20 },
  link: { height: 44, paddingHorizontal: 12, justifyContent: 'center' },
});
