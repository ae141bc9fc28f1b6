import { useCallback } from 'react';
import { useConferenceQuery } from './useConferenceQuery.ts';

export type ConferenceMainTab = 'summary' | 'transcript';
export type ConferenceSidebarTab = ConferenceMainTab | 'schedule';

const mainTab = (tab: ConferenceSidebarTab): ConferenceMainTab =>
  tab === 'transcript' ? tab : 'summary';

/** Returns the tab that is open beside a session. Used on the session's page and in the console of its broadcast. */
export function useConferenceSessionTab() {
  const { query, updateQuery } = useConferenceQuery();
  const requestedTab = query.get('sidebar') ?? query.get('tab');
  const sidebarTab: ConferenceSidebarTab =
    requestedTab === 'transcript' || requestedTab === 'schedule' ? requestedTab : 'summary';
  const setSidebarTab = useCallback(
    (tab: ConferenceSidebarTab) => updateQuery({ sidebar: tab, tab: mainTab(tab) }),
    [updateQuery],
  );
  return { sidebarTab, setSidebarTab, tab: mainTab(sidebarTab), setTab: setSidebarTab };
}
