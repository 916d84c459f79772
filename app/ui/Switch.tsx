import { Switch as PlatformSwitch, type SwitchProps } from 'react-native';

import { SWITCH_TRACK_COLOR } from '@/theme';

const KNOB = '#ffffff';
// The browser's switch has a colour of its own for the knob of one that is on.
const browserOnly = { activeThumbColor: KNOB };

export function Switch(props: SwitchProps) {
  return <PlatformSwitch trackColor={SWITCH_TRACK_COLOR} thumbColor={KNOB} {...browserOnly} {...props} />;
}
