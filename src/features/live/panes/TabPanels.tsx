import type { ReactNode } from 'react';
import type { LiveTab } from './liveTab.ts';

interface TabPanelsProps {
  tab: LiveTab;
  transcript: ReactNode;
  summary: ReactNode;
}

/** Both panes stay drawn, so that each keeps its place in the text. */
export const TabPanels = ({ tab, transcript, summary }: TabPanelsProps) => (
  <div className="relative min-h-0 flex-1">
    {Object.entries({ transcript, summary }).map(([name, pane]) => (
      <div
        key={name}
        role="tabpanel"
        inert={name !== tab}
        // A pane without a size would lose its place.
        className="absolute inset-0 inert:invisible"
      >
        {pane}
      </div>
    ))}
  </div>
);
