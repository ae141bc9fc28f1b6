/*
 * Puts a row of tabs above the panels and reports each choice to the parent, which owns the
 * current tab. Both panes are handed to `TabPanels` at once, so a change of tab hides one without
 * unmounting it.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useHorizontalSwipe } from '#ui/geometry/useHorizontalSwipe.ts';
import type { LiveTab } from './liveTab.ts';
import { PaneTabs, TabPanels } from './PaneTabs.tsx';

interface LiveTabbedPanesProps {
  tab: LiveTab;
  onTabChange: (tab: LiveTab) => void;
  transcript: ReactNode;
  summary: ReactNode;
  transcriptLabel: string;
  summaryLabel: string;
  /**
   * Without it, the row is centred.
   */
  leading?: ReactNode;
  trailing?: ReactNode;
}

/** Shows one pane at a time. The user changes it with the tabs or by a swipe. */
export function LiveTabbedPanes({
  tab,
  onTabChange,
  transcript,
  summary,
  transcriptLabel,
  summaryLabel,
  leading,
  trailing,
}: LiveTabbedPanesProps) {
  // The direction alone decides, not the current tab, so `onTabChange` can receive the tab that is
  // already shown.
  const swipes = useHorizontalSwipe(true, (direction) =>
    onTabChange(direction === 'forward' ? 'summary' : 'transcript'),
  );
  return (
    <div ref={swipes} className="flex h-full min-h-0 flex-col gap-3">
      <div className={cn('flex items-center gap-2', !leading && 'justify-center')}>
        {leading}
        <PaneTabs
          tab={tab}
          onTabChange={onTabChange}
          labels={{ transcript: transcriptLabel, summary: summaryLabel }}
        />
        {trailing}
      </div>
      <TabPanels tab={tab} panels={{ transcript, summary }} />
    </div>
  );
}
