/** Returns a small circle as a part of an SVG path. */
export const bead = (x: number, y: number): string =>
  `M${x - 0.8} ${y}a.8.8 0 1 0 1.6 0a.8.8 0 1 0-1.6 0`;
