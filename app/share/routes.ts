/*
 * Ties each screen's name to the parameters it must be given, so that `ShareScreenProps` can type
 * a screen by its name alone.
 */
import type { StackScreenProps } from '@react-navigation/stack';

import type { ShareRoom } from '@/screens/share/types';

export type ShareRoutes = {
  ShareListView: undefined;
  ShareView: { rid: string; room: ShareRoom };
  SelectServerView: undefined;
};

export type ShareScreenProps<Name extends keyof ShareRoutes> = StackScreenProps<ShareRoutes, Name>;
