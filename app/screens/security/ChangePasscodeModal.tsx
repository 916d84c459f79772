import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

import { PasscodeChoose } from './passcode';
import { PasscodeLayer } from './PasscodeLayer';
import { useRequests } from './useRequests';

/** Has the user choose a passcode, which they may refuse unless it is demanded. */
export function ChangePasscodeModal() {
  const { passcodePrimary } = useColors();
  const [requests, clear] = useRequests('CHANGE_PASSCODE');
  if (!requests.length) return null;

  const force = requests.some((request) => request.force);
  const submit = (passcode: string) => {
    clear();
    requests.forEach((request) => request.submit(passcode));
  };
  const cancel = () => {
    clear();
    requests.forEach((request) => request.cancel());
  };
  return (
    <PasscodeLayer
      label={i18n.t('Passcode_choose_title')}
      onBack={force ? undefined : cancel}
      testID="change-passcode"
    >
      <PasscodeChoose force={force} finishProcess={submit} />
      {force ? null : (
        <Touchable
          onPress={cancel}
          hitSlop={8}
          accessibilityLabel={i18n.t('Close')}
          style={styles.close}
          testID="change-passcode-close"
        >
          <CustomIcon name="close" size={30} color={passcodePrimary} />
        </Touchable>
      )}
    </PasscodeLayer>
  );
}

const styles = StyleSheet.create({
  close: { position: 'absolute', start: 15, top: device.hasNotch ? 50 : 30 },
});
