import type { CubicSubpath } from './cubicPath.ts';

/** Returns the path data of a frame during a morph: straight lines through the points, rounded to hundredths. */
export function serializePolylines(
  frames: readonly Float64Array[],
  closedFlags: readonly boolean[],
): string {
  let data = '';
  for (let i = 0; i < frames.length; i++) {
    const points = frames[i]!;
    for (let j = 0; j < points.length; j += 2)
      data += `${j ? 'L' : 'M'}${hundredths(points[j]!)} ${hundredths(points[j + 1]!)}`;
    if (closedFlags[i]) data += 'Z';
  }
  return data;
}

const hundredths = (value: number) => Math.round(value * 100) / 100;

/** Returns the path data of an icon that isn't morphing, with its exact curves. */
export function serializeCubics(subpaths: readonly CubicSubpath[]): string {
  return subpaths
    .map(({ pts, closed }) => {
      const numbers = Array.from(pts, (value) => Math.round(value * 10_000) / 10_000);
      let data = `M${numbers[0]} ${numbers[1]}`;
      for (let i = 2; i < numbers.length; i += 6) data += `C${numbers.slice(i, i + 6).join(' ')}`;
      return closed ? `${data}Z` : data;
    })
    .join('');
}
