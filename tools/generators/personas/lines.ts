/** A point, relative to the middle of the face. The line has a corner there if `sharp` is set. */
export type Spot = [x: number, y: number, sharp?: 'sharp'];

const round = (value: number) => Math.round(value * 10) / 10;

/** Returns the path of a smooth line through all points. */
export function through(spots: readonly Spot[], isClosed = true): string {
  const last = spots.length - 1;
  const at = (index: number) =>
    isClosed
      ? spots[(index + spots.length) % spots.length]!
      : spots[Math.min(last, Math.max(0, index))]!;
  const handle = ([x, y, sharp]: Spot, [ax, ay]: Spot, [bx, by]: Spot) =>
    sharp ? [x, y] : [x + (bx - ax) / 6, y + (by - ay) / 6];
  const steps = Array.from({ length: isClosed ? spots.length : last }, (_, index) => {
    const [before, from, to, after] = [at(index - 1), at(index), at(index + 1), at(index + 2)];
    const numbers = [...handle(from, before, to), ...handle(to, after, from), to[0], to[1]];
    return `C${numbers.map(round).join(' ')}`;
  });
  return `M${spots[0]![0]} ${spots[0]![1]}${steps.join('')}${isClosed ? 'Z' : ''}`;
}

export const mirrored = (spots: readonly Spot[]): Spot[] =>
  spots.map(([x, y, sharp]) => [-x, y, sharp]);

/** Returns the path of a symmetrical shape. The points of its right half run from the top to the bottom. */
export function both(half: readonly Spot[]): string {
  const inner = half.slice(half[0]![0] === 0 ? 1 : 0, half.at(-1)![0] === 0 ? -1 : undefined);
  return through([...half, ...mirrored(inner).reverse()]);
}

/**
 * Returns the right half of a round head, from the top to the chin. All 12 steps make a complete half, and a lower
 * `until` ends the line earlier.
 */
export function dome(width: number, crown: number, chin: number, until = 12): Spot[] {
  // Make the lower part wider, for full cheeks.
  const swell = (part: number, angle: number) =>
    Math.sign(part) * Math.abs(part) ** (angle < 0 ? 0.95 : 0.86);
  return Array.from({ length: until + 1 }, (_, step): Spot => {
    const angle = (step / 12 - 0.5) * Math.PI;
    const y = swell(Math.sin(angle), angle);
    const x = step % 12 ? swell(Math.cos(angle), angle) : 0;
    return [Math.round(width * x), Math.round(y * (y < 0 ? crown : chin))];
  });
}

export const oval = (x: number, y: number, rx: number, ry = rx): string =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`;
