/*
 * Draws a centred, wrapping row of radio choices from one table of scopes and keeps no state of
 * its own. The parent passes in the selected scope and hears of a press through a callback, so the
 * mark moves only once the parent passes the new scope back down.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { useColors } from '@/theme';
import { RadioButton } from '@/ui/RadioButton';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

export type Scope = 'users' | 'teams' | 'channels';

/**
 * The order here is the order on screen. The first of each pair goes to the parent and into the
 * testID, the second is translated for the label. The array type does not demand completeness, so
 * a member added to the union stays unseen until it gets a pair here.
 */
const SCOPES: [Scope, TextKey][] = [
  ['users', 'Users'],
  ['teams', 'Teams'],
  ['channels', 'Channels'],
];

type Props = { selected: Scope; onChange: (scope: Scope) => void };

/** What the directory is searched for. */
export function DirectorySearchScope({ selected, onChange }: Props) {
  const { auxiliaryText, bodyText } = useColors();
  return (
    <View style={styles.row} role="radiogroup">
      <Text style={[sharedStyles.textRegular, styles.caption, { color: auxiliaryText }]}>搜索范围:</Text>
      {SCOPES.map(([scope, label]) => {
        const isSelected = scope === selected;
        return (
          <Touchable
            key={scope}
            choice={{ role: 'radio', checked: isSelected }}
            onPress={() => onChange(scope)}
            style={styles.option}
            testID={`directory-view-scope-${scope}`}
          >
            <RadioButton isSelected={isSelected} size={15} />
            <Text style={[sharedStyles.textRegular, styles.label, { color: bodyText }]}>{i18n.t(label)}</Text>
          </Touchable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
  },
  caption: { fontSize: 14, marginEnd: 5 },
  option: {
    minWidth: 80,
    height: 44,
    paddingHorizontal: 5,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { fontSize: 15, marginStart: 5 },
});
