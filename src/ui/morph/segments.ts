import { zeroTolerance } from './constants.ts';

/**
 * The Gauss–Legendre rule for eight points, which approximates an integral. Each entry holds the distance from the
 * middle and the weight of two points, one on each side.
 */
const quadrature = [
  [0.18343464249564978, 0.362683783378362],
  [0.525532409916329, 0.31370664587788727],
  [0.7966664774136267, 0.22238103445337448],
  [0.9602898564975363, 0.10122853629037626],
] as const;

/** The points of a `CubicSubpath`. Segment `k` begins at the index 6k. */
type Points = Float64Array;

/** Returns the speed at which the curve of segment `k` is drawn at `t`. The integral of this speed is the length. */
export function segmentSpeed(pts: Points, k: number, t: number): number {
  return Math.hypot(derivative(pts, 6 * k, t), derivative(pts, 6 * k + 1, t));
}

function derivative(pts: Points, i: number, t: number) {
  const inverse = 1 - t;
  const first = pts[i + 2]! - pts[i]!;
  const middle = pts[i + 4]! - pts[i + 2]!;
  const last = pts[i + 6]! - pts[i + 4]!;
  return 3 * inverse * inverse * first + 6 * inverse * t * middle + 3 * t * t * last;
}

/** Returns the length of segment `k` from its start to `t`. */
export function segmentLength(pts: Points, k: number, t = 1): number {
  const half = t / 2;
  let sum = 0;
  for (const [node, weight] of quadrature)
    sum +=
      weight *
      (segmentSpeed(pts, k, half + half * node) + segmentSpeed(pts, k, half - half * node));
  return half * sum;
}

/** Writes the point of segment `k` at `t` into `out`, at index `at`. */
export function evalSegment(pts: Points, k: number, t: number, out: Points, at: number): void {
  out[at] = coordinate(pts, 6 * k, t);
  out[at + 1] = coordinate(pts, 6 * k + 1, t);
}

function coordinate(pts: Points, i: number, t: number) {
  const inverse = 1 - t;
  return (
    inverse ** 3 * pts[i]! +
    3 * inverse * inverse * t * pts[i + 2]! +
    3 * inverse * t * t * pts[i + 4]! +
    t ** 3 * pts[i + 6]!
  );
}

/** Returns the direction of segment `k` at its start or end, or undefined if the segment is a single point. */
export function segmentTangent(
  pts: Points,
  k: number,
  atEnd: boolean,
): { x: number; y: number } | undefined {
  const tip = 6 * k + (atEnd ? 6 : 0);
  for (const steps of [2, 4, 6]) {
    const other = atEnd ? tip - steps : tip + steps;
    const x = pts[other]! - pts[tip]!;
    const y = pts[other + 1]! - pts[tip + 1]!;
    if (x * x + y * y > 1e-18) return atEnd ? { x: -x, y: -y } : { x, y };
  }
  return undefined;
}

/**
 * Returns the value of `t` at which segment `k` has reached the length `target`. `length` is the length of the whole
 * segment.
 */
export function arcLengthToT(pts: Points, k: number, target: number, length: number): number {
  if (target <= 0) return 0;
  if (target >= length) return 1;
  let low = 0;
  let high = 1;
  let t = target / length;
  for (let step = 0; step < 12; step++) {
    const error = segmentLength(pts, k, t) - target;
    if (Math.abs(error) < 1e-10 * length + 1e-14) break;
    if (error > 0) high = t;
    else low = t;
    const speed = segmentSpeed(pts, k, t);
    t = speed > zeroTolerance ? t - error / speed : low;
    if (t <= low || t >= high) t = (low + high) / 2;
  }
  return t;
}
