import '#base/unbuilt.ts';

interface ActivityHeatmapSectionProps {
  /** Another one reads it again. */
  refreshKey: number;
}

/** On which days the user has recorded. */
export const ActivityHeatmapSection = (_props: ActivityHeatmapSectionProps): null => null;
