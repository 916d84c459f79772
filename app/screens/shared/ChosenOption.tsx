import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import type { PickerOption } from '@/ui/PickerView';
import { sharedStyles } from '@/ui/sharedStyles';

type Props = { options: PickerOption[]; value?: PickerOption['value'] };

/** At the end of a row: what was picked for it. Nothing yet means the first option. */
export function ChosenOption({ options, value }: Props) {
  const { actionTintColor } = useColors();
  const option = value ? options.find((each) => each.value === value) : options[0];
  // A server may know more than this app.
  const { label, second }: { label: string; second?: number } = option ?? { label: String(value) };
  return (
    <Text style={[sharedStyles.textRegular, styles.text, { color: actionTintColor }]}>
      {i18n.t(label, { defaultValue: label, second })}
    </Text>
  );
}

const styles = StyleSheet.create({ text: { fontSize: 16 } });
