/*
 * Draws the outlines and point markers of a radar chart as SVG, with colours taken from theme
 * variables through paint. Both components return bare shapes without an svg element, so the
 * caller has to place them inside one and pass coordinates in its units.
 */
import type { SkinSlots } from '#ui/slots/slots.ts';
import { paint } from '../../shared/paint.ts';
import { buildRadarPath } from '../../shared/whole/radarPath.ts';

export function CyberRadarPath({ points, kind, outermost }: SkinSlots['profile.radar.path']) {
  const d = buildRadarPath(points);
  // Every kind other than 'ring' gets the same outline twice, so that area and line are painted
  // separately.
  if (kind !== 'ring')
    return (
      <>
        <path d={d} fill={paint('--vl-accent', 0.12)} />
        <path d={d} fill="none" stroke={paint('--vl-accent')} strokeWidth={1.8} />
      </>
    );
  return outermost ? (
    <path d={d} fill={paint('--vl-bg')} stroke={paint('--vl-accent', 0.6)} strokeWidth={1.4} />
  ) : (
    <path d={d} fill="none" stroke={paint('--vl-faint', 0.28)} strokeWidth={0.8} />
  );
}

export function CyberRadarMarker({ x, y, selected }: SkinSlots['profile.radar.marker']) {
  // Half the size is subtracted on both axes to centre the square on the point: at x = 100, a
  // selected marker spans 96 to 104, inside corner marks that reach 93 and 107.
  const size = selected ? 8 : 5;
  return (
    <>
      <rect
        x={x - size / 2}
        y={y - size / 2}
        width={size}
        height={size}
        fill={paint(selected ? '--cy-cyan' : '--vl-accent')}
      />
      {selected && (
        <path
          d={`M${x - 7} ${y - 4}v-3h3M${x + 7} ${y + 4}v3h-3`}
          fill="none"
          stroke={paint('--cy-cyan')}
          strokeWidth={1.4}
        />
      )}
    </>
  );
}
