import type { LiveTab } from './liveTab.ts';
import type { ReactNode } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';

interface LiveTabsProps<Value extends string> {
  value: Value;
  onChange: (value: Value) => void;
  tabs: readonly { value: Value; label: ReactNode; meta?: ReactNode }[];
  label: string;
}

/** Chooses which pane is seen where there is room for one. */
const LiveTabs = <Value extends string>({ value, onChange, tabs, label }: LiveTabsProps<Value>) => (
  <SegmentedTabs
    // The longer word gets more room. On the smallest phones it takes two lines, whole words on each.
    sizing="content"
    className="min-w-0 flex-1 *:min-w-min *:grow *:px-2 *:leading-tight *:hyphens-manual *:wrap-normal"
    value={value}
    onChange={onChange}
    label={label}
    tabs={tabs.map((tab) => ({
      value: tab.value,
      label: (
        <>
          {tab.label}
          {tab.meta && <small className="text-xs text-faint">{tab.meta}</small>}
        </>
      ),
    }))}
  />
);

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
