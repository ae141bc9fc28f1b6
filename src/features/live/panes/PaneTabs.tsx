import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import type { LiveTab } from './liveTab.ts';

interface PaneTabsProps {
  tab: LiveTab;
  onTabChange: (tab: LiveTab) => void;
  labels: Record<LiveTab, string>;
}

/** Chooses between what is said and its summary, where there is room for one. */
export const PaneTabs = ({ tab, onTabChange, labels: { transcript, summary } }: PaneTabsProps) => (
  <SegmentedTabs
    // The longer word gets more room. On the smallest phones it takes two lines, whole words on each.
    sizing="content"
    className="min-w-0 flex-1 *:min-w-min *:grow *:px-2 *:leading-tight *:hyphens-manual *:wrap-normal"
    value={tab}
    onChange={onTabChange}
    label={`${transcript} / ${summary}`}
    tabs={[
      { value: 'transcript', label: transcript },
      { value: 'summary', label: summary },
    ]}
  />
);
