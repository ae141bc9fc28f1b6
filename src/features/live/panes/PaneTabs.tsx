import type { ReactNode } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import type { LiveTab } from './liveTab.ts';

interface TabPanelsProps<Tab extends string> {
  tab: Tab;
  panels: Partial<Record<Tab, ReactNode>>;
  /** The prefix of the tabs' ids. Each panel uses the id of its tab for `aria-labelledby`. */
  idPrefix?: string;
}

/** Renders all panels, even hidden ones, so that each keeps its scroll position. */
export const TabPanels = <Tab extends string>({ tab, panels, idPrefix }: TabPanelsProps<Tab>) => (
  <div className="relative min-h-0 flex-1">
    {Object.entries<ReactNode>(panels).map(([name, panel]) => (
      <div
        key={name}
        role="tabpanel"
        aria-labelledby={idPrefix && `${idPrefix}-${name}`}
        inert={name !== tab}
        // A hidden panel needs its size to keep its scroll position.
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

/** Lets the user choose between transcript and summary, if there is room for only one of them. */
export const PaneTabs = ({ tab, onTabChange, labels: { transcript, summary } }: PaneTabsProps) => (
  <SegmentedTabs
    // The longer label gets more room. On the smallest phones it wraps to two lines, but only between words.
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
