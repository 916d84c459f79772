import type { LegendListRef } from '@legendapp/list/react-native';
import { useEffect, useRef } from 'react';

import i18n from '@/i18n';
import { Notice } from '@/ui/Notice';

import { RoomList } from './RoomList';
import { useRoomSearch } from './roomSearch';

function NothingFound() {
  return <Notice icon="search" title={i18n.t('No_results_found')} />;
}
const nothingFound = <NothingFound />;

export function SearchResults() {
  const { rooms, isComplete, failure, retry } = useRoomSearch();
  const list = useRef<LegendListRef>(null);
  useEffect(() => {
    void list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [rooms]);
  const failed = failure && (
    <Notice icon="warning" title={failure} action={i18n.t('Try_again')} onPress={retry} />
  );
  return <RoomList isFound ref={list} rooms={rooms} empty={failed || (isComplete ? nothingFound : null)} />;
}
