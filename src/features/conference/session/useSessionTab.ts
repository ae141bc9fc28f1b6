import { useCallback, useState } from 'react';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { type ConferenceSidebarTab, useConferenceSessionTab } from '../useConferenceSessionTab.ts';

interface ShownBroadcast {
  broadcastId: number;
  isLive: boolean;
  /** Set when the stream has reported the end of the broadcast. */
  hasEnded: boolean;
  /** Called once for each broadcast that ends. */
  onEnd: () => void;
}

/**
 * Returns the tab beside a session. When a broadcast ends, this is the summary, until the user chooses a tab or another
 * broadcast begins.
 */
export function useSessionTab({ broadcastId, isLive, hasEnded, onEnd }: ShownBroadcast) {
  const { sidebarTab, setSidebarTab } = useConferenceSessionTab();
  /** The last broadcast that has ended on this page. `isSummaryOpen` is false once the user has chosen a tab. */
  const [ended, setEnded] = useState<{ broadcastId: number; isSummaryOpen: boolean }>();
  // The stream may report the end several times, but the tab must switch only once.
  if (hasEnded && ended?.broadcastId !== broadcastId)
    setEnded({ broadcastId, isSummaryOpen: true });
  useOnChange(ended?.broadcastId, onEnd);

  const chooseTab = useCallback(
    (tab: ConferenceSidebarTab) => {
      setEnded((last) => last && { ...last, isSummaryOpen: false });
      setSidebarTab(tab);
    },
    [setSidebarTab],
  );
  const isNextLive = isLive && broadcastId !== ended?.broadcastId;
  const tab = ended?.isSummaryOpen && !isNextLive ? 'summary' : sidebarTab;
  return { tab, chooseTab };
}
