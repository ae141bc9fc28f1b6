import {
  BookOpenIcon,
  CompassIcon,
  CrownIcon,
  EarIcon,
  HandshakeIcon,
  type IconComponent,
  LibraryIcon,
  NotebookPenIcon,
  RouteIcon,
  TelescopeIcon,
  WaypointsIcon,
} from '#ui/icons/icons.ts';

export interface EmblemTier {
  glyph: IconComponent;
  rim: string;
  /** The gradient of the badge runs from this colour to the colour `to`. */
  from: string;
  to: string;
}

/** The badges of levels 1 to 10. */
export const emblemTiers: EmblemTier[] = [
  { glyph: EarIcon, rim: '#c9d8cc', from: '#9fbfa6', to: '#6f9a7c' },
  { glyph: BookOpenIcon, rim: '#bfe3c6', from: '#74c08a', to: '#3f9163' },
  { glyph: NotebookPenIcon, rim: '#b9e6da', from: '#5cc0a9', to: '#2b8a80' },
  { glyph: WaypointsIcon, rim: '#bfe2ef', from: '#5fb4d6', to: '#2d7fae' },
  { glyph: RouteIcon, rim: '#c5d6fa', from: '#6d96ea', to: '#3d62c4' },
  { glyph: TelescopeIcon, rim: '#d3ccfa', from: '#8f80e8', to: '#5a48bd' },
  { glyph: HandshakeIcon, rim: '#e9cbf3', from: '#b974d6', to: '#8445ad' },
  { glyph: CompassIcon, rim: '#f8cdd8', from: '#e5779a', to: '#b8436f' },
  { glyph: LibraryIcon, rim: '#fbd6bd', from: '#ee8d55', to: '#c25a2b' },
  { glyph: CrownIcon, rim: '#fbe7a8', from: '#eab63e', to: '#b87a14' },
];

/** Returns the corners of a hexagon in the centre of a box of 100 × 100. */
export const hexagon = (radius: number): string =>
  Array.from({ length: 6 }, (_, corner) => {
    const angle = ((corner * 60 - 90) * Math.PI) / 180;
    const [x, y] = [50 + radius * Math.cos(angle), 50 + radius * Math.sin(angle)];
    return `${x.toFixed(2)},${y.toFixed(2)}`;
  }).join(' ');

/**
 * Returns the corners of a star with four points. `reachX` and `reachY` are the distances between the centre and the
 * points.
 */
export function star(x: number, y: number, reachX: number, reachY: number, waist: number): string {
  const corners = [
    [0, -reachY],
    [waist, -waist],
    [reachX, 0],
    [waist, waist],
    [0, reachY],
    [-waist, waist],
    [-reachX, 0],
    [-waist, -waist],
  ];
  return corners.map(([dx, dy]) => `${x + dx!},${y + dy!}`).join(' ');
}
