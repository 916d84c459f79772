import i18n from '@/i18n';
import { device } from '@/platform/device';
import * as HeaderButton from '@/ui/HeaderButton';

import { useShareWindow } from './SharedItems';

/** Leaves the window without sending anything. */
export function CloseButton() {
  const { close } = useShareWindow();
  return (
    <HeaderButton.CloseModal
      {...(device.isIOS && { iconName: undefined, title: i18n.t('Cancel') })}
      onPress={close}
      testID="share-extension-close"
    />
  );
}
