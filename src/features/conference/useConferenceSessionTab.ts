import { useCallback } from 'react';
import { useConferenceQuery } from './useConferenceQuery.ts';

export type ConferenceMainTab = 'summary' | 'transcript';
export type ConferenceSidebarTab = ConferenceMainTab | 'schedule';

const mainTab = (tab: ConferenceSidebarTab): ConferenceMainTab =>
  tab === 'transcript' ? tab : 'summary';

/** What is open beside a session, on its page as in the console that broadcasts it. */
export function useConferenceSessionTab() {
  const { query, updateQuery } = useConferenceQuery();
  const wanted = query.get('sidebar') ?? query.get('tab');
  const sidebarTab: ConferenceSidebarTab =
    wanted === 'transcript' || wanted === 'schedule' ? wanted : 'summary';
  const setSidebarTab = useCallback(
    (tab: ConferenceSidebarTab) => updateQuery({ sidebar: tab, tab: mainTab(tab) }),
    [updateQuery],
  );
  return { sidebarTab, setSidebarTab, tab: mainTab(sidebarTab), setTab: setSidebarTab };
}
