import type { SkinSlots } from '#ui/slots/slots.ts';

export type Corners = SkinSlots['profile.radar.path']['points'];

/** Returns the SVG path of a closed shape with straight edges. */
export const buildRadarPath = (corners: Corners): string =>
  `${corners
    .map(([x, y], index) => `${index ? 'L' : 'M'}${x.toFixed(2)} ${y.toFixed(2)}`)
    .join(' ')} Z`;
