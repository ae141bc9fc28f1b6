/*
 * Styles the radar chart of the country skin: radarOutline receives one set of attributes per
 * part, and the marker becomes a flower when selected.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';
import { Petals } from './Petals.tsx';

const line = paint('--cs-line-soft');

export const CountryRadarPath = radarOutline({
  outermost: { fill: paint('--vl-panel'), stroke: line, strokeWidth: 1.6, opacity: 0.7 },
  ring: { stroke: line, strokeWidth: 1, opacity: 0.32 },
  wash: { fill: paint('--vl-accent', 0.22) },
  outline: { stroke: paint('--vl-accent'), strokeWidth: 2 },
});

/**
 * The petals reach 0.2 past the centre (3.4 - 3.6), so the butter disc is painted after them to
 * cover the overlap.
 */
export const CountryRadarMarker = ({ x, y, selected }: SkinSlots['profile.radar.marker']) =>
  selected ? (
    <>
      <Petals x={x} y={y} size={[2.4, 3.6]} reach={3.4} />
      <circle cx={x} cy={y} r={2} fill={paint('--cs-butter')} />
    </>
  ) : (
    <circle cx={x} cy={y} r={2.6} fill={paint('--cs-lavender')} />
  );
