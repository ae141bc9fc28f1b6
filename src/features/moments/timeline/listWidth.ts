import { clamp } from '#base/clamp.ts';
import { persistedWidth } from '#ui/geometry/persistedWidth.ts';

const usualWidth = 380;
export const leastListWidth = 300;
const mostWidth = 560;
/** The width that is reserved for the moment beside the list. */
const detailWidth = 560;

export const { read: readTimelineListWidth, write: writeTimelineListWidth } = persistedWidth(
  'vorlane.ui2.timeline_list_width',
);

export const maxTimelineListWidth = (pageWidth: number): number =>
  Math.max(usualWidth, Math.min(mostWidth, pageWidth - detailWidth));

/** Returns the width of the list, as close to the user's preferred width as the page allows. */
export const clampTimelineListWidth = (pageWidth: number, preferred = usualWidth): number =>
  Math.round(clamp(preferred, leastListWidth, maxTimelineListWidth(pageWidth)));
