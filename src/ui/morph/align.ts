import { morphEngineConstants, zeroTolerance } from './constants.ts';
import { centroid, reversePoints, rotatePoints, type Point } from './points.ts';

/** The rotation `theta` and the scale `sigma` with which one list of points fits another list best. */
export interface ProcrustesFit {
  theta: number;
  sigma: number;
  /** The difference that remains between both lists, relative to the size of the second. */
  res: number;
}

export function procrustesFit(
  a: Float64Array,
  b: Float64Array,
  centreA: Point,
  centreB: Point,
): ProcrustesFit {
  let [along, across, spreadA, spreadB] = [0, 0, 0, 0];
  for (let i = 0; i < a.length; i += 2) {
    const ax = a[i]! - centreA.x;
    const ay = a[i + 1]! - centreA.y;
    const bx = b[i]! - centreB.x;
    const by = b[i + 1]! - centreB.y;
    along += ax * bx + ay * by;
    across += ax * by - ay * bx;
    spreadA += ax * ax + ay * ay;
    spreadB += bx * bx + by * by;
  }
  const theta = Math.atan2(across, along);
  const overlap = Math.cos(theta) * along + Math.sin(theta) * across;
  const sigma = Math.max(1e-6, spreadA > zeroTolerance ? overlap / spreadA : 1);
  const misfit = Math.max(0, sigma * sigma * spreadA - 2 * sigma * overlap + spreadB);
  return { theta, sigma, res: spreadB > zeroTolerance ? Math.sqrt(misfit / spreadB) : 0 };
}

export interface Alignment extends ProcrustesFit {
  a: Float64Array;
  b: Float64Array;
  ca: Point;
  cb: Point;
}

/**
 * Finds the start point and direction with which two outlines match best. Only a closed outline can start at any of its
 * points.
 */
export function bestCyclicAlignment(
  a: Float64Array,
  b: Float64Array,
  aClosed: boolean,
  bClosed: boolean,
): Alignment {
  const ca = centroid(a);
  const cb = centroid(b);
  const variesA = aClosed && !bClosed;
  const varied = variesA ? a : b;
  const shifts = aClosed || bClosed ? varied.length / 2 : 1;

  let best: Alignment | undefined;
  let bestScore = Infinity;
  for (const direction of [varied, reversePoints(varied)]) {
    for (let shift = 0; shift < shifts; shift++) {
      const candidate = rotatePoints(direction, shift);
      const pair = variesA ? { a: candidate, b } : { a, b: candidate };
      const fit = procrustesFit(pair.a, pair.b, ca, cb);
      const turned = Math.abs(fit.theta) / Math.PI;
      const score = fit.res + morphEngineConstants.rotationWeight * turned;
      if (score >= bestScore) continue;
      bestScore = score;
      best = { ...pair, ca, cb, ...fit };
    }
  }
  return best!;
}
