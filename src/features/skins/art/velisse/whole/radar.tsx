/*
 * Gives the radar chart this skin's colours. `radarOutline` builds the paths and applies the looks
 * defined here, while the marker draws its circles itself.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';

const accent = paint('--vl-accent');
const gold = paint('--ve-gold');
const panel = paint('--vl-panel');

/**
 * `radarOutline` starts from `fill: 'none'`, so only the looks with a `fill` are filled.
 */
export const VelisseRadarPath = radarOutline({
  outermost: { fill: panel, stroke: gold, strokeWidth: 1.6, strokeOpacity: 0.8 },
  ring: { stroke: gold, strokeWidth: 0.9, strokeOpacity: 0.32 },
  wash: { fill: paint('--vl-accent', 0.2) },
  outline: { stroke: accent, strokeWidth: 1.8 },
});

/**
 * The order matters when selected: the small panel-coloured circle must follow the gold one to
 * show as its centre.
 */
export const VelisseRadarMarker = ({ x, y, selected }: SkinSlots['profile.radar.marker']) =>
  selected ? (
    <>
      <circle cx={x} cy={y} r={4.4} fill={gold} stroke={gold} strokeWidth={1.4} />
      <circle cx={x} cy={y} r={1.6} fill={panel} />
    </>
  ) : (
    <circle
      cx={x}
      cy={y}
      r={2.8}
      fill={panel}
      stroke={paint('--ve-ink')}
      strokeWidth={1.4}
      strokeOpacity={0.5}
    />
  );
