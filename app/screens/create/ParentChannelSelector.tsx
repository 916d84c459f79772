/*
 * Lets one room be chosen as the parent of a discussion, either from a local search or, when the
 * room is given beforehand, from a list of just that room. The select works with room ids; this
 * component supplies titles and avatars for them and finds the whole room again before telling the
 * parent, which holds the selection.
 */
import { useState } from 'react';

import i18n from '@/i18n';
import { getRoomAvatar, getRoomTitle } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';
import { localSearch } from '@/sync/rooms/search';
import { MultiSelect } from '@/ui/MultiSelect';

import type { KnownRoom } from '../room-info/types';
import { Avatar } from '../shared/Avatar';
import { Labelled } from './Labelled';
import { useOptions } from './useOptions';

/**
 * It is defined once for the module, as `useOptions` would start a new search for each new
 * function.
 */
const findRooms = (context: ServerContext, text: string): Promise<KnownRoom[]> =>
  localSearch(context, { text });

type Props = {
  selected?: KnownRoom;
  onSelect: (room: KnownRoom) => void;
  /** The room is given and stays. */
  disabled: boolean;
};

/** The room that a discussion grows out of. */
export function ParentChannelSelector({ selected, onSelect, disabled }: Props) {
  const settings = useAppSelector((state) => state.settings);
  const ownName = useAppSelector((state) => getUserSelector(state).username);
  const { options, ...search } = useOptions(findRooms);
  // The initial value is kept for the component's life, so later changes of `selected` or
  // `disabled` do not alter it. With the given room as the only option its title can be shown even
  // if the search does not return it.
  const [given] = useState(disabled && selected ? [selected] : undefined);
  // The search hook runs in either case, since hooks cannot be skipped, but its options are
  // ignored when a room is given.
  const rooms = given ?? options;
  const label = i18n.t('Parent_channel_or_group');

  return (
    <Labelled label={label}>
      <MultiSelect
        {...search}
        options={rooms.map((room) => ({
          value: room.rid,
          label: getRoomTitle(room, settings, ownName),
          renderImage: (size) => (
            <Avatar text={getRoomAvatar(room)} type={room.t} rid={room.rid} size={size} />
          ),
        }))}
        value={selected?.rid}
        onChange={(rid) => {
          // The select reports an id, and an id that is not among the current rooms is ignored.
          const room = rooms.find((each) => each.rid === rid);
          if (room) onSelect(room);
        }}
        disabled={disabled}
        placeholder={`${i18n.t('Select_a_Channel')}...`}
        accessibilityLabel={label}
        testID="create-discussion-parent"
      />
    </Labelled>
  );
}
