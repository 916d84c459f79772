import * as HeaderButton from '@/ui/HeaderButton';

import { useShareWindow } from './SharedItems';

/** Leaves the window without sending anything. */
export function CloseButton() {
  const { close } = useShareWindow();
  return <HeaderButton.CancelModal onPress={close} testID="share-extension-close" />;
}
