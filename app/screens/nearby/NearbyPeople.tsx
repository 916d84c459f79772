/*
 * Lists people near the user, page by page, with their distance. The position comes first: until
 * it is known there is no loader, and a first-load placeholder stands in for the list. Once it is
 * there, the loader asks the server for pages around it, the user's own entry is dropped, and
 * pressing a person opens a direct room.
 */
import { useMemo, useState } from 'react';

import type { ServerUser } from '@/client/operations/types';
import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import type { Coordinates } from '@/platform/position.types';
import { DirectoryItem, ROW_HEIGHT } from '@/screens/shared/DirectoryItem';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { PagedRows } from '@/screens/shared/PagedRows';
import type { LoadPage } from '@/screens/shared/pages';
import { useComplaint } from '@/screens/shared/useComplaint';
import { usePages } from '@/screens/shared/usePages';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext, type ServerContext } from '@/sync/context';
import { goRoom } from '@/sync/rooms/goRoom';
import { useColors } from '@/theme';
import { Notice } from '@/ui/Notice';
import { sharedStyles } from '@/ui/sharedStyles';
import { useOnePress } from '@/ui/useOnePress';

import { distanceLabel, getDistance } from './distance';
import { usePlace } from './usePlace';

/**
 * The location is unknown because it comes from the server unchecked; it is tested before use.
 */
type Person = ServerUser & { location?: unknown };

/**
 * One object outside the component, so the paging hook gets the same reference on each render and
 * the loader reckons with the same size.
 */
const PAGE = { size: 100 };

/**
 * The offset is turned into a page number that starts at 1. With 98 people loaded, 98 / 100 rounds
 * to 1 and page 2 is asked for; rounding down would fetch page 1 again.
 */
const findPeople =
  ({ client }: ServerContext, { longitude, latitude }: Coordinates): LoadPage<Person> =>
  async (offset) => {
    // People may have moved between two answers, which then leaves a page not quite full.
    const page = Math.round(offset / PAGE.size) + 1;
    const reply = await client.getUserNearbyList([longitude, latitude], page);
    return { items: reply.users, total: reply.total };
  };

function distanceTo(place: Coordinates, location: unknown): string | undefined {
  // Longitude stands first, as in the request above. Anything but an array leaves both undefined.
  const [longitude, latitude] = Array.isArray(location) ? location : [];
  const metres = getDistance(place, { longitude, latitude });
  // Missing coordinates make the distance NaN, and the row then goes without a label.
  return Number.isFinite(metres) ? distanceLabel(metres) : undefined;
}

/** The people around the user, who is asked for the position when the list is first shown. */
export function NearbyPeople({ isShown }: { isShown: boolean }) {
  const { separatorColor } = useColors();
  const ownId = useAppSelector((state) => getUserSelector(state).id);
  // Read once on mounting, so the list stays with the server it was opened on.
  const [context] = useState(getContext);
  const { place, failure, retry } = usePlace(isShown);
  // Memoized because a new function would look like a new list; it changes only with the context
  // or the place.
  const load = useMemo(() => (context && place ? findPeople(context, place) : undefined), [context, place]);
  const pages = usePages(load, PAGE);
  // Filters only what is drawn. The pages keep the own entry, so this list can be one shorter than
  // what was loaded.
  const others = useMemo(() => pages.items.filter(({ _id }) => _id !== ownId), [pages.items, ownId]);

  const tell = () =>
    showConfirmationAlert({
      message: '请求超时，请再次一次',
      confirmationText: i18n.t('Yes'),
      onPress: pages.retry,
    });
  useComplaint(pages, tell, isShown);

  // The display name is passed as fname too, and may be missing, in which case the row above shows
  // the username.
  const open = useOnePress(({ _id, username, name }: Person) =>
    goRoom({ item: { _id, username, name, fname: name, t: 'd', search: true, backKey: 'ContactsView' } }),
  );

  return place ? (
    <PagedRows
      pages={pages}
      items={others}
      rowHeight={ROW_HEIGHT}
      canRefresh
      renderItem={(person) => (
        <DirectoryItem
          title={person.name || person.username}
          description={`Halvora号:${person.username}`}
          avatar={person.username}
          rightLabel={distanceTo(place, person.location)}
          onPress={() => open(person)}
          style={[sharedStyles.separatorBottom, { borderColor: separatorColor }]}
          testID={`nearest-view-item-${person.name ?? ''}`.toLowerCase()}
        />
      )}
      empty={
        <Notice
          icon="pin-map"
          title={i18n.t('Nobody_nearby')}
          action={i18n.t('Try_again')}
          onPress={pages.reload}
        />
      }
    />
  ) : (
    <FirstLoad failure={failure} onRetry={retry} />
  );
}
