/*
 * Supplies the colours and line widths of the profile radar and draws the marker for a point.
 * radarOutline turns the set of styles into a component; the marker uses its position as given.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';

const gold = paint('--dh-gold');

export const DunhuangRadarPath = radarOutline({
  outermost: { fill: paint('--vl-panel'), stroke: gold, strokeWidth: 1.6, strokeOpacity: 0.72 },
  ring: { stroke: gold, strokeWidth: 0.9, strokeOpacity: 0.3 },
  wash: { fill: paint('--dh-stone-green', 0.26) },
  outline: { stroke: paint('--dh-stone-green'), strokeWidth: 1.8 },
});

/**
 * A selected marker grows from radius 2.8 to 4.4 and gets a cinnabar dot, which comes last because
 * SVG paints later shapes on top.
 */
export const DunhuangRadarMarker = ({ x, y, selected }: SkinSlots['profile.radar.marker']) => (
  <>
    <circle
      cx={x}
      cy={y}
      r={selected ? 4.4 : 2.8}
      fill={paint(selected ? '--dh-foil' : '--vl-panel')}
      stroke={gold}
      strokeWidth={1.3}
      strokeOpacity={selected ? 1 : 0.55}
    />
    {selected && <circle cx={x} cy={y} r={1.5} fill={paint('--dh-cinnabar')} />}
  </>
);
