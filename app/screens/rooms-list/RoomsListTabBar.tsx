import { TopTabs } from '@/screens/shared/TopTabs';
import { useAppDispatch, useAppSelector } from '@/store';
import { setTabSelecteIndex } from '@/store/actions/rooms';
import type { GlyphName } from '@/ui/CustomIcon';

import { type TabName, TABS } from './roomTabs';
import { UnreadNumberBadge } from './UnreadNumberBadge';

const LOOKS: Record<TabName, { label: string; icon: GlyphName }> = {
  direct: { label: '个人消息', icon: 'user' },
  teams: { label: '群消息', icon: 'teams' },
  channels: { label: '项目组', icon: 'channel-public' },
  discussions: { label: '讨论组', icon: 'discussions' },
};
const tabs = TABS.map((tab) => ({ ...LOOKS[tab], badge: <UnreadNumberBadge type={tab} /> }));

/** Chooses which rooms are listed. */
export function RoomsListTabBar() {
  const dispatch = useAppDispatch();
  const selected = useAppSelector((state) => state.rooms.tabSelectIndex);
  return (
    <TopTabs tabs={tabs} selected={selected} onSelect={(index) => dispatch(setTabSelecteIndex(index))} />
  );
}
