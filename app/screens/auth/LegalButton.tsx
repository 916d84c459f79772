import { NavigationService } from '@/navigation/NavigationService';
import * as HeaderButton from '@/ui/HeaderButton';

import { useIsOtherServer } from './OtherServer';

/** Leads from a login screen's header to the operator's legal notes, which say nothing of another server. */
export function LegalButton({ testID }: { testID: string }) {
  if (useIsOtherServer()) return null;
  return <HeaderButton.More onPress={() => NavigationService.navigate('LegalView')} testID={testID} />;
}
