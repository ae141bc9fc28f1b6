import type { LiveTab } from './liveTab.ts';
import { LiveTabs } from './LiveTabs.tsx';

interface PaneTabsProps {
  tab: LiveTab;
  onTabChange: (tab: LiveTab) => void;
  labels: Record<LiveTab, string>;
}

/** Chooses between what is said and its summary. */
export const PaneTabs = ({ tab, onTabChange, labels: { transcript, summary } }: PaneTabsProps) => (
  <LiveTabs
    value={tab}
    onChange={onTabChange}
    label={`${transcript} / ${summary}`}
    tabs={[
      { value: 'transcript', label: transcript },
      { value: 'summary', label: summary },
    ]}
  />
);
