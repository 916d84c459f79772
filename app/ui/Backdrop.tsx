import { StyleSheet } from 'react-native';

import i18n from '@/i18n';

import { Touchable } from './Touchable';

type Props = { onPress: () => void; testID?: string };

/** What lies around a sheet or a menu: a press there closes it. The keyboard has keys for that. */
export const Backdrop = ({ onPress, testID }: Props) => (
  <Touchable
    accessibilityLabel={i18n.t('Close')}
    tabIndex={-1}
    onPress={onPress}
    style={StyleSheet.absoluteFill}
    pressedStyle={null}
    testID={testID}
  />
);
