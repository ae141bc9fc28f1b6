import type { ReactNode } from 'react';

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
