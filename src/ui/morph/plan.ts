import { bestCyclicAlignment, procrustesFit } from './align.ts';
import { morphEngineConstants } from './constants.ts';
import { assignSubpathsBijective, assignSubpathsSurjective, subpathCostMatrix } from './pairing.ts';
import { centroid, type Point } from './points.ts';
import type { SampledSubpath } from './resample.ts';

/** The morph of one outline into another. */
export interface MorphItem {
  source: Float64Array;
  target: Float64Array;
  sourceCentre: Point;
  targetCentre: Point;
  /** The points of the source, relative to its centre. */
  sourceShape: Float64Array;
  /** The points of the target relative to its centre, rotated and scaled to match the source. */
  targetShape: Float64Array;
  /** The rotation during the whole morph, in radians. */
  theta: number;
  /** The natural logarithm of the scale at the end of the morph. */
  lnSigma: number;
  closed: boolean;
  /** Set if all outlines of the icon rotate together around their common centre. */
  block?: {
    /** The centre of the source, relative to the common centre. */
    offset: Point;
    /** The part of the movement to the target that doesn't come from the common rotation. */
    drift: Point;
  };
}

export interface MorphPlan {
  items: MorphItem[];
  /** The number of points in each outline. */
  n: number;
}

/** Decides which outline morphs into which, and how each outline moves. */
export function buildMorph(
  sources: readonly SampledSubpath[],
  targets: readonly SampledSubpath[],
): MorphPlan {
  const [first] = sources;
  if (!first || targets.length === 0) throw new Error('morphicons: icon has no subpaths');
  const items = pairSubpaths(sources, targets).map(([source, target]) => alignPair(source, target));
  if (items.length > 1) alignMorphBlocks(items);
  return { items, n: first.pts.length / 2 };
}

type SubpathPair = readonly [source: SampledSubpath, target: SampledSubpath];

/** Gives every outline a partner. If one icon has fewer outlines, some of them get several partners. */
function pairSubpaths(
  sources: readonly SampledSubpath[],
  targets: readonly SampledSubpath[],
): SubpathPair[] {
  const points = (subpaths: readonly SampledSubpath[]) => subpaths.map(({ pts }) => pts);
  if (sources.length < targets.length) {
    const chosen = assignSubpathsSurjective(subpathCostMatrix(points(targets), points(sources)));
    return targets.map((target, i) => [sources[chosen[i]!]!, target]);
  }
  const cost = subpathCostMatrix(points(sources), points(targets));
  const chosen =
    sources.length === targets.length
      ? assignSubpathsBijective(cost)
      : assignSubpathsSurjective(cost);
  return sources.map((source, i) => [source, targets[chosen[i]!]!]);
}

function alignPair(source: SampledSubpath, target: SampledSubpath): MorphItem {
  const fit = bestCyclicAlignment(source.pts, target.pts, source.closed, target.closed);
  return {
    source: fit.a,
    target: fit.b,
    sourceCentre: fit.ca,
    targetCentre: fit.cb,
    sourceShape: shapeAround(fit.a, fit.ca, 0, 1),
    targetShape: shapeAround(fit.b, fit.cb, fit.theta, fit.sigma),
    theta: fit.theta,
    lnSigma: Math.log(fit.sigma),
    closed: source.closed && target.closed,
  };
}

/** Returns the points relative to their centre, with a rotation and scale undone. */
function shapeAround(points: Float64Array, centre: Point, theta: number, sigma: number) {
  const cos = Math.cos(theta) / sigma;
  const sin = Math.sin(theta) / sigma;
  const shape = new Float64Array(points.length);
  for (let i = 0; i < points.length; i += 2) {
    const x = points[i]! - centre.x;
    const y = points[i + 1]! - centre.y;
    shape[i] = x * cos + y * sin;
    shape[i + 1] = y * cos - x * sin;
  }
  return shape;
}

/** Makes all outlines rotate together if both icons have nearly the same shape. Otherwise changes nothing. */
export function alignMorphBlocks(items: readonly MorphItem[]): void {
  const source = joined(items.map((item) => item.source));
  const target = joined(items.map((item) => item.target));
  const centre = centroid(source);
  const { theta, sigma, res } = procrustesFit(source, target, centre, centroid(target));
  if (res >= morphEngineConstants.jointResidualLimit) return;

  const cos = sigma * Math.cos(theta);
  const sin = sigma * Math.sin(theta);
  for (const item of items) {
    const { sourceCentre: from, targetCentre: to } = item;
    const offset = { x: from.x - centre.x, y: from.y - centre.y };
    item.targetShape = shapeAround(item.target, to, theta, sigma);
    item.theta = theta;
    item.lnSigma = Math.log(sigma);
    item.block = {
      offset,
      drift: {
        x: to.x - from.x - (offset.x * cos - offset.y * sin - offset.x),
        y: to.y - from.y - (offset.x * sin + offset.y * cos - offset.y),
      },
    };
  }
}

function joined(lists: readonly Float64Array[]) {
  const all = new Float64Array(lists.reduce((length, list) => length + list.length, 0));
  let at = 0;
  for (const list of lists) {
    all.set(list, at);
    at += list.length;
  }
  return all;
}
