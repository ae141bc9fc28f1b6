/** A dot that is part of a path of thin strokes. */
export const bead = (x: number, y: number): string =>
  `M${x - 0.8} ${y}a.8.8 0 1 0 1.6 0a.8.8 0 1 0-1.6 0`;
