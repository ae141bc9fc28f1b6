import '#base/unbuilt.ts';
import type { Moment } from '#records/moments/moment.ts';

interface WeeklyPanelProps {
  moments: Moment[];
}

/** What the week has brought. */
export const WeeklyPanel = (_props: WeeklyPanelProps): null => null;
