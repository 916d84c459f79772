import { Q } from '@nozbe/watermelondb';

import { holdsText } from '@/database';
import { store } from '@/store';
import { hasPermission } from '@/sync/catalogues/permissions';
import type { ServerContext } from '@/sync/context';

import type { SelectListItem } from '../types';

const MOST = 50;

/** The teams that the user may add rooms to, by a part of their name; each stands under the team's own id. */
export async function findTeams(context: ServerContext, text = ''): Promise<SelectListItem[]> {
  const teams = await context.database
    .get('subscriptions')
    .query(
      Q.where('team_main', true),
      holdsText(['name', 'fname'], text.trim()),
      Q.sortBy('room_updated_at', Q.desc),
      Q.take(MOST),
    )
    .fetch();
  const right = store.getState().permissions['add-team-channel'];
  const answers = await Promise.all(teams.map(({ rid }) => hasPermission(context, [right], rid)));
  return teams
    .filter((_, index) => answers[index]?.[0])
    .map(({ teamId, name, fname, t }) => ({ rid: teamId, name, fname, t, teamMain: true }));
}
