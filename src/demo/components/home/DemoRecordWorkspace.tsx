import type { ReactNode } from 'react';

type Area = 'capture' | 'todos' | 'review' | 'activity' | 'recent';

/** Arranges the cards of the home page. If a card is missing, the other cards fill its space. */
export const DemoRecordWorkspace = (areas: Partial<Record<Area, ReactNode>>) => (
  <div
    className="vl-demo-home"
    data-todos={Boolean(areas.todos)}
    data-recent={Boolean(areas.recent)}
  >
    {(['capture', 'todos', 'review', 'activity', 'recent'] as const).map(
      (area) =>
        areas[area] && (
          <div key={area} className="min-w-0" style={{ gridArea: area }}>
            {areas[area]}
          </div>
        ),
    )}
  </div>
);
