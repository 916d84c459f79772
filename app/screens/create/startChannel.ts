import { NavigationService } from '@/navigation/NavigationService';
import type { Routes } from '@/navigation/types';

const { navigate } = NavigationService;

/** Has the first members chosen, then asks for the rest. The picker comes from the stack that the user is in. */
export const startChannel = (
  params?: Routes['CreateChannelView'],
  picker: 'SelectedUsersView' | 'SelectedUsersViewCreateChannel' = 'SelectedUsersView',
) => navigate(picker, { nextAction: () => navigate('CreateChannelView', params) });
