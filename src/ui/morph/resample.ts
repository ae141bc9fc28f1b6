import { morphEngineConstants, zeroTolerance } from './constants.ts';
import type { CubicSubpath } from './cubicPath.ts';
import type { IconSource } from './icon.ts';
import { arcLengthToT, evalSegment, segmentLength, segmentTangent } from './segments.ts';
import { iconToSubpaths } from './shapes.ts';

/** An outline as evenly spaced points. `pts` holds x and y of each point. */
export interface SampledSubpath {
  pts: Float64Array;
  closed: boolean;
}

const { cornerAngle: defaultCornerAngle, samplesPerSubpath } = morphEngineConstants;

/** Returns the outlines of an icon, each as `n` points. */
export function resampleIcon(icon: IconSource, n: number = samplesPerSubpath): SampledSubpath[] {
  return iconToSubpaths(icon).map((subpath) => ({
    pts: resampleMorphPath(subpath, n),
    closed: subpath.closed,
  }));
}

const segmentCount = (pts: Float64Array) => (pts.length / 2 - 1) / 3;

/** Returns the indexes of the segments that start at a corner, in ascending order. */
export function findCorners(
  { pts, closed }: CubicSubpath,
  cornerAngle: number = defaultCornerAngle,
): number[] {
  const segments = Array.from({ length: segmentCount(pts) }, (_, k) => k);
  const drawn = segments.filter((k) => segmentLength(pts, k) > 1e-9);
  return drawn.filter((k, i) => {
    const before = drawn[i - 1] ?? (closed && drawn.length > 1 ? drawn.at(-1) : undefined);
    return before !== undefined && turnBetween(pts, before, k) > cornerAngle;
  });
}

function turnBetween(pts: Float64Array, before: number, after: number) {
  const arriving = segmentTangent(pts, before, true);
  const leaving = segmentTangent(pts, after, false);
  if (!arriving || !leaving) return 0;
  const cross = arriving.x * leaving.y - arriving.y * leaving.x;
  const dot = arriving.x * leaving.x + arriving.y * leaving.y;
  return Math.abs(Math.atan2(cross, dot));
}

/** Returns `n` evenly spaced points of the outline. Every corner is one of them. */
export function resampleMorphPath(
  subpath: CubicSubpath,
  n: number = samplesPerSubpath,
  cornerAngle: number = defaultCornerAngle,
): Float64Array {
  const { pts, closed } = subpath;
  const count = segmentCount(pts);
  const lengths = Array.from({ length: count }, (_, k) => segmentLength(pts, k));
  const total = sum(lengths);
  const samples = new Float64Array(2 * n);
  if (total < zeroTolerance) {
    for (let i = 0; i < 2 * n; i++) samples[i] = pts[i % 2]!;
    return samples;
  }

  const runs = runsBetween(findCorners(subpath, cornerAngle), lengths, closed);
  const toShare = closed ? n : n - 1;
  if (runs.length > toShare) throw new Error(`morphicons: N=${n} too small (${runs.length} runs)`);

  const shares = shareSamples(
    runs.map((run) => (toShare * run.length) / total),
    toShare,
  );
  let at = 0;
  runs.forEach((run, index) => {
    const end = at + 2 * shares[index]!;
    sampleRun(pts, run, lengths, samples.subarray(at, end));
    at = end;
  });
  if (!closed) samples.set(pts.subarray(-2), at);
  return samples;
}

/** The part of an outline from one corner to the next. */
interface Run {
  segments: number[];
  length: number;
}

/** Divides an outline at its corners. Without corners, the outline is a single run. */
function runsBetween(corners: number[], lengths: number[], closed: boolean): Run[] {
  const count = lengths.length;
  const starts = closed && corners.length > 0 ? corners : [...new Set([0, ...corners])];
  return starts.map((from, i) => {
    const to = starts[i + 1] ?? (closed ? starts[0]! + count : count);
    const segments = Array.from({ length: to - from }, (_, k) => (from + k) % count);
    return { segments, length: sum(segments.map((k) => lengths[k]!)) };
  });
}

/** Fills `samples` with evenly spaced points of a run. The end of the run is the first point of the next one. */
function sampleRun(
  pts: Float64Array,
  { segments, length }: Run,
  lengths: number[],
  samples: Float64Array,
): void {
  let index = 0;
  /** The length of the segments before the current one. */
  let passed = 0;
  for (let at = 0; at < samples.length; at += 2) {
    const target = (length * at) / samples.length;
    while (index < segments.length - 1 && passed + lengths[segments[index]!]! < target)
      passed += lengths[segments[index++]!]!;
    const k = segments[index]!;
    const segment = lengths[k]!;
    const t = segment < zeroTolerance ? 0 : arcLengthToT(pts, k, target - passed, segment);
    evalSegment(pts, k, t, samples, at);
  }
}

/** Rounds the ideal shares to whole numbers of at least 1 that add up to `total`. */
function shareSamples(ideal: number[], total: number): number[] {
  const shares = ideal.map((share) => Math.max(1, Math.floor(share)));
  const fraction = (run: number) => Math.round((ideal[run]! % 1) * 1e9);
  const byFraction = [...ideal.keys()].toSorted((a, b) => fraction(b) - fraction(a));
  let missing = total - sum(shares);
  for (let i = 0; missing > 0; i++, missing--) shares[byFraction[i % byFraction.length]!]!++;
  for (; missing < 0; missing++) shares[shares.indexOf(Math.max(...shares))]!--;
  return shares;
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
