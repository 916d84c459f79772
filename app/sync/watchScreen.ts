import { NavigationService } from '@/navigation/NavigationService';

import { getContext } from './context';

/**
 * For whoever closes, opens or resets a screen once something has been waited for; called before the wait. The answer says
 * later whether that very screen is still before the user: not one of the same kind, and not the same one about another room.
 */
export function watchScreen(): () => boolean {
  const context = getContext();
  const place = NavigationService.findPlace();
  return () => getContext() === context && NavigationService.findPlace() === place;
}
