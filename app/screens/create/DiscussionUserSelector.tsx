/*
 * Offers people for the text in the search field and lets several be chosen. The select knows them
 * by username alone, so this component turns the chosen results into usernames and the reported
 * usernames back into results for the parent, which owns the selection.
 */
import i18n from '@/i18n';
import type { ServerContext } from '@/sync/context';
import { findUsername, localSearch, search, type SearchResult } from '@/sync/rooms/search';
import { MultiSelect } from '@/ui/MultiSelect';

import { Avatar } from '../shared/Avatar';
import { Labelled } from './Labelled';
import { useOptions } from './useOptions';

/**
 * It stands outside the component because `useOptions` searches again whenever the function's
 * identity changes. Empty text asks the local search only.
 */
const findPeople = (context: ServerContext, text: string): Promise<SearchResult[]> =>
  (text ? search : localSearch)(context, { text, filterRooms: false });

type Props = { selected: SearchResult[]; onSelect: (people: SearchResult[]) => void };

/** The people to invite. */
export function DiscussionUserSelector({ selected, onSelect }: Props) {
  const { options, ...searching } = useOptions(findPeople);
  // With A and B chosen and B and C found, the list becomes A, B, C. Without A in it, the next
  // change would drop A, since `onChange` picks from this list.
  const found = new Set(options.map(findUsername));
  // Whoever is chosen stays in the list, and in place as long as the search finds them.
  const people = [...selected.filter((person) => !found.has(findUsername(person))), ...options];
  const label = i18n.t('Invite_users');

  return (
    <Labelled label={label}>
      <MultiSelect
        {...searching}
        multiselect
        inForm
        options={people.map((person) => {
          const username = findUsername(person);
          return {
            value: username,
            label: person.fname || username,
            renderImage: (size) => <Avatar text={username} size={size} />,
          };
        })}
        value={selected.map(findUsername)}
        onChange={(usernames) =>
          onSelect(people.filter((person) => (usernames as string[]).includes(findUsername(person))))
        }
        placeholder={`${i18n.t('Select_Users')}...`}
        accessibilityLabel={label}
        testID="create-discussion-users"
      />
    </Labelled>
  );
}
