/*
 * Turns the points of a radar chart into a single SVG path and draws each marker as a small
 * square. The path data is built before the choice of style, so rings and data shapes share one
 * geometry.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { buildRadarPath } from '../../shared/whole/radarPath.ts';

const green = '--ap-green';

export function AtompunkRadarPath({ points, kind, outermost }: SkinSlots['profile.radar.path']) {
  const d = buildRadarPath(points);
  // Whatever is not a ring gets the translucent green fill, so the rings under it stay visible.
  if (kind !== 'ring')
    return <path d={d} fill={paint(green, 0.24)} stroke={paint(green)} strokeWidth={2.4} />;
  // Inner rings have no fill, because a filled one would cover shapes painted before it.
  return outermost ? (
    <path
      className="ap-outlined"
      d={d}
      fill={paint('--vl-panel')}
      stroke={paint('--ap-navy')}
      strokeWidth={2.4}
    />
  ) : (
    <path d={d} fill="none" stroke={paint('--ap-chrome-edge', 0.45)} strokeWidth={1} />
  );
}

export function AtompunkRadarMarker({ x, y, selected }: SkinSlots['profile.radar.marker']) {
  // Half the size is subtracted below to centre the square on the point: at x = 100, a selected
  // marker spans 95.5 to 104.5.
  const size = selected ? 9 : 6;
  return (
    <rect
      className="ap-outlined"
      x={x - size / 2}
      y={y - size / 2}
      width={size}
      height={size}
      fill={paint(selected ? '--vl-accent' : '--vl-panel')}
      stroke={paint(selected ? '--ap-chrome-edge' : '--ap-navy')}
      strokeWidth={2}
    />
  );
}
