/*
 * Draws the radar chart with rounded outlines and paws as markers. Rings and the value area share
 * softOutline and differ in tension and class; the colours are left to the style sheet.
 */
import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { pawShape } from '#ui/styles/palettes/pawShape.ts';
import type { Corners } from '../../shared/whole/radarPath.ts';

/** Returns the SVG path of a closed curve through all corners. A higher tension makes the curve rounder. */
function softOutline(corners: Corners, tension: number): string {
  // Fewer than three corners enclose no area, so the path stays empty.
  if (corners.length < 3) return '';
  // Wraps around in both directions: with 5 corners, index -1 gives corner 4 and index 6 gives
  // corner 1.
  const corner = (index: number) => corners[(index + corners.length) % corners.length]!;
  const text = (...numbers: number[]) => numbers.map((number) => number.toFixed(2)).join(' ');
  const curves = corners.map((from, index) => {
    const [before, to, after] = [corner(index - 1), corner(index + 1), corner(index + 2)];
    // Each control point is shifted parallel to the line between the neighbours of its corner, so
    // that adjoining curves meet without a kink. A tension of 0.42 shifts it by 0.14 of that
    // distance; 0 would give straight edges.
    const pull = tension / 3;
    return `C${text(
      from[0] + (to[0] - before[0]) * pull,
      from[1] + (to[1] - before[1]) * pull,
      to[0] - (after[0] - from[0]) * pull,
      to[1] - (after[1] - from[1]) * pull,
      to[0],
      to[1],
    )}`;
  });
  return `M${text(...corner(0))}${curves.join('')}Z`;
}

export const DoudouRadarPath = ({ points, kind, outermost }: SkinSlots['profile.radar.path']) =>
  kind === 'ring' ? (
    <path
      className={cn('vl-radar__ring', outermost && 'vl-radar__ring--outer')}
      d={softOutline(points, 0.42)}
    />
  ) : (
    <path className="vl-radar__blob" d={softOutline(points, 0.5)} />
  );

export function DoudouRadarMarker({ x, y, selected }: SkinSlots['profile.radar.marker']) {
  const scale = selected ? 1.05 : 0.8;
  // Scaling moves the paw's centre from 12 to 12 × scale, so this much is subtracted: a selected
  // marker at x = 100 starts at 87.4.
  const at = [x, y].map((middle) => (middle - 12 * scale).toFixed(1)).join(' ');
  return (
    <path
      className={cn('vl-radar__pad', selected && 'is-selected')}
      d={pawShape}
      transform={`translate(${at}) scale(${scale})`}
    />
  );
}
