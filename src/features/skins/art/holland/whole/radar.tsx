/*
 * Gives the radar chart black lines with sharp corners and marks its values with squares.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';
import { black, red, white } from '../blocks.tsx';

const rule = { stroke: black, strokeLinejoin: 'miter' } as const;

export const HollandRadarPath = radarOutline({
  outermost: { ...rule, fill: white, strokeWidth: 3 },
  ring: { ...rule, strokeWidth: 1.4, opacity: 0.35 },
  wash: { fill: paint('--vl-accent', 0.85) },
  outline: { ...rule, strokeWidth: 3 },
});

export function HollandRadarMarker({ x, y, selected }: SkinSlots['profile.radar.marker']) {
  // Half of the side is taken off both coordinates to centre the square on its value: a selected
  // marker at x 50 starts at 45.5.
  const side = selected ? 9 : 6;
  return (
    <rect
      x={x - side / 2}
      y={y - side / 2}
      width={side}
      height={side}
      fill={selected ? red : white}
      stroke={black}
      strokeWidth={selected ? 3 : 2}
    />
  );
}
