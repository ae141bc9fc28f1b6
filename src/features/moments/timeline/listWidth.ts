import { clamp } from '#base/clamp.ts';
import { persistedWidth } from '#ui/geometry/persistedWidth.ts';

const usualWidth = 380;
export const leastListWidth = 300;
const mostWidth = 560;
/** What the moment beside the list needs. */
const detailWidth = 560;

export const { read: readTimelineListWidth, write: writeTimelineListWidth } = persistedWidth(
  'vorlane.ui2.timeline_list_width',
);

/** How wide the list can become on a page of that width. */
export const maxTimelineListWidth = (pageWidth: number): number =>
  Math.max(usualWidth, Math.min(mostWidth, pageWidth - detailWidth));

/** How wide the list is, for a user who wants it that wide. */
export const clampTimelineListWidth = (pageWidth: number, preferred = usualWidth): number =>
  Math.round(clamp(preferred, leastListWidth, maxTimelineListWidth(pageWidth)));
