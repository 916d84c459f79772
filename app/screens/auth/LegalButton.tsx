import { NavigationService } from '@/navigation/NavigationService';
import * as HeaderButton from '@/ui/HeaderButton';

/** Leads from a login screen's header to the legal notes. */
export const LegalButton = ({ testID }: { testID: string }) => (
  <HeaderButton.More onPress={() => NavigationService.navigate('LegalView')} testID={testID} />
);
