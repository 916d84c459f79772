import { StyleSheet } from 'react-native';

import { FadeInView, Overlay } from '@/ui/overlay';

import { PasscodeEnter } from './passcode';
import { useRequests } from './useRequests';

/** Stands over the app until the user has shown who they are. */
export function ScreenLockModal() {
  const [requests, clear] = useRequests('LOCAL_AUTHENTICATE');
  if (!requests.length) return null;

  const open = () => {
    clear();
    requests.forEach(({ submit }) => submit());
  };
  return (
    <Overlay>
      <FadeInView style={styles.screen} testID="screen-lock">
        <PasscodeEnter hasBiometry={requests.at(-1)!.hasBiometry} finishProcess={open} />
      </FadeInView>
    </Overlay>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
