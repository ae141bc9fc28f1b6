import type { ReactNode } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import type { LiveTab } from './liveTab.ts';

interface TabPanelsProps<Tab extends string> {
  tab: Tab;
  panels: Partial<Record<Tab, ReactNode>>;
  /** Of the tabs, which then name their panels. */
  idPrefix?: string;
}

/** All of them stay drawn, so that each keeps its place in the text. */
export const TabPanels = <Tab extends string>({ tab, panels, idPrefix }: TabPanelsProps<Tab>) => (
  <div className="relative min-h-0 flex-1">
    {Object.entries<ReactNode>(panels).map(([name, panel]) => (
      <div
        key={name}
        role="tabpanel"
        aria-labelledby={idPrefix && `${idPrefix}-${name}`}
        inert={name !== tab}
        // A pane without a size would lose its place.
        className="absolute inset-0 inert:invisible"
      >
        {panel}
      </div>
    ))}
  </div>
);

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
