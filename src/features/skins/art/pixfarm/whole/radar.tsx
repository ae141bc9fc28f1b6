/*
 * Draws the profile radar on whole units, with a closed path for the rings and the values, and a
 * square as the marker.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';

/** Returns the SVG path through all corners. Coordinates are rounded to whole units, to look like pixel art. */
const outlineOf = (corners: SkinSlots['profile.radar.path']['points']) =>
  `${corners
    .map(([x, y], index) => `${index ? 'L' : 'M'}${Math.round(x)} ${Math.round(y)}`)
    .join(' ')} Z`;

export function PixfarmRadarPath({ points, kind, outermost }: SkinSlots['profile.radar.path']) {
  const outline = { d: outlineOf(points), shapeRendering: 'crispEdges' };
  // Every kind other than a ring gets the grass area, whatever `outermost` says.
  if (kind !== 'ring')
    return (
      <path
        {...outline}
        fill="var(--pixfarm-grass)"
        fillOpacity={0.42}
        stroke="var(--pixfarm-grass-dark)"
        strokeWidth={3}
      />
    );
  // Only the outermost ring is filled, as the ground of the chart. Filled inner rings could hide
  // what lies below them.
  return outermost ? (
    <path
      {...outline}
      fill="var(--pixfarm-paper)"
      stroke="var(--pixfarm-wood-dark)"
      strokeWidth={3}
    />
  ) : (
    <path
      {...outline}
      fill="none"
      stroke="var(--pixfarm-wood-mid)"
      strokeWidth={1.5}
      strokeOpacity={0.45}
    />
  );
}

export function PixfarmRadarMarker({ x, y, selected }: SkinSlots['profile.radar.marker']) {
  // Both sizes are even, so half of them is a whole number and the square stays centred on the
  // rounded point. For x = 100.4 and size 8, the left edge is round(96.4) = 96, and the centre is
  // 100, just as `outlineOf` rounds it.
  const size = selected ? 8 : 6;
  return (
    <rect
      x={Math.round(x - size / 2)}
      y={Math.round(y - size / 2)}
      width={size}
      height={size}
      fill={selected ? 'var(--pixfarm-berry)' : 'var(--pixfarm-paper)'}
      stroke="var(--pixfarm-wood-dark)"
      strokeWidth={2}
      shapeRendering="crispEdges"
    />
  );
}
