export interface Point {
  x: number;
  y: number;
}

/** Returns the mean of the points. */
export function centroid(points: Float64Array): Point {
  let x = 0;
  let y = 0;
  for (let i = 0; i < points.length; i += 2) {
    x += points[i]!;
    y += points[i + 1]!;
  }
  const count = points.length / 2;
  return { x: x / count, y: y / count };
}

/** Returns the length of the line through the points, without a line back to the start. */
export function polylineLength(points: Float64Array): number {
  let length = 0;
  for (let i = 2; i < points.length; i += 2)
    length += Math.hypot(points[i]! - points[i - 2]!, points[i + 1]! - points[i - 1]!);
  return length;
}

export function reversePoints(points: Float64Array): Float64Array {
  const reversed = new Float64Array(points.length);
  for (let i = 0; i < points.length; i += 2)
    reversed.set(points.subarray(i, i + 2), points.length - 2 - i);
  return reversed;
}

/** Returns the points of a closed line in the same order, but starting at point `shift`. */
export function rotatePoints(points: Float64Array, shift: number): Float64Array {
  const rotated = new Float64Array(points.length);
  rotated.set(points.subarray(2 * shift));
  rotated.set(points.subarray(0, 2 * shift), points.length - 2 * shift);
  return rotated;
}
