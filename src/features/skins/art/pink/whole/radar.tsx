/*
 * Draws the profile radar with thin lines and an accent outline. The attribute sets go to
 * `radarOutline`, and the marker is a component of its own.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { radarOutline } from '../../shared/whole/radarOutline.tsx';

const accent = paint('--vl-accent');
const teal = paint('--vl-blue');
const line = paint('--vl-line');

export const PinkRadarPath = radarOutline({
  outermost: { fill: paint('--vl-panel', 0.5), stroke: line, strokeWidth: 1.4, opacity: 0.5 },
  ring: { stroke: line, strokeWidth: 0.9, opacity: 0.22 },
  wash: { fill: paint('--vl-accent', 0.14) },
  outline: { stroke: accent, strokeWidth: 2.4 },
});

/**
 * The ring needs `fill="none"`, because SVG fills circles with black by default and this one is
 * painted over the dot.
 */
export const PinkRadarMarker = ({ x, y, selected }: SkinSlots['profile.radar.marker']) =>
  selected ? (
    <>
      <circle cx={x} cy={y} r={3.4} fill={teal} />
      <circle cx={x} cy={y} r={6} fill="none" stroke={teal} strokeWidth={1.4} opacity={0.6} />
    </>
  ) : (
    <circle cx={x} cy={y} r={2.4} fill={accent} />
  );
