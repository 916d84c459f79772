/*
 * Builds the plain actions behind the rooms list: loading and refreshing it, searching it, and
 * opening or closing what lies over it.
 */
import { ROOMS } from '../actionTypes';

export const roomsRequest = (params: { allData: boolean } = { allData: false }) => ({
  type: ROOMS.REQUEST,
  params,
});
export const roomsSuccess = () => ({ type: ROOMS.SUCCESS });
export const roomsFailure = (err: unknown) => ({ type: ROOMS.FAILURE, err });
export const roomsRefresh = () => ({ type: ROOMS.REFRESH });

export const setSearch = (searchText: string) => ({ type: ROOMS.SET_SEARCH, searchText });
export const setTabSelecteIndex = (tabSelectIndex: number) => ({
  type: ROOMS.SET_TAB_SELECTE_INDEX,
  tabSelectIndex,
});

/**
 * Carries no target state: the reducer flips a flag, so a second one puts the flag back to its old
 * value.
 */
export const closeServerDropdown = () => ({ type: ROOMS.CLOSE_SERVER_DROPDOWN });
export const toggleServerDropdown = () => ({ type: ROOMS.TOGGLE_SERVER_DROPDOWN });
export const closeSortDropdown = () => ({ type: ROOMS.CLOSE_SORT_DROPDOWN });
export const openSearchHeader = () => ({ type: ROOMS.OPEN_SEARCH_HEADER });
export const closeSearchHeader = () => ({ type: ROOMS.CLOSE_SEARCH_HEADER });
