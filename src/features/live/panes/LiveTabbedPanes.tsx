import type { ReactNode } from 'react';
import { useHorizontalSwipe } from '#ui/geometry/useHorizontalSwipe.ts';
import { PaneTabs } from './PaneTabs.tsx';
import { TabPanels } from './TabPanels.tsx';
import type { LiveTab } from './liveTab.ts';

interface LiveTabbedPanesProps {
  tab: LiveTab;
  onTabChange: (tab: LiveTab) => void;
  labels: Record<LiveTab, string>;
  panels: Record<LiveTab, ReactNode>;
}

/** One pane at a time, changed by its tab or by a swipe. */
export function LiveTabbedPanes({ tab, onTabChange, labels, panels }: LiveTabbedPanesProps) {
  const swipes = useHorizontalSwipe(true, (direction) =>
    onTabChange(direction === 'forward' ? 'summary' : 'transcript'),
  );
  return (
    <div ref={swipes} className="flex h-full min-h-0 flex-col gap-3">
      <div className="flex">
        <PaneTabs tab={tab} onTabChange={onTabChange} labels={labels} />
      </div>
      <TabPanels tab={tab} panels={panels} />
    </div>
  );
}
