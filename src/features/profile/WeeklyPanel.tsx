import '#base/unbuilt.ts';
import type { Moment } from '#features/moments/records.ts';

interface WeeklyPanelProps {
  moments: Moment[];
}

/** What the week has brought. */
export const WeeklyPanel = (_props: WeeklyPanelProps): null => null;
