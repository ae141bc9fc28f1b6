import { evalSegment } from '#ui/morph/segments.ts';

/** The points of two connected Bézier curves, in a box of 260 by 18 units. */
const curve = Float64Array.of(4, 11, 54, 0, 139, 13, 168, 8, 197, 3, 226, 12, 256, 9);
const steps = 80;

export const tailPath = `M4 11C54 0 139 13 168 8S226 12 256 9`;

interface Sample {
  x: number;
  y: number;
  /** The length of the tail from its beginning to this point. */
  length: number;
}

function sampleTail(): Sample[] {
  const samples: Sample[] = [];
  const point = new Float64Array(2);
  for (const segment of [0, 1]) {
    for (let step = segment; step <= steps; step++) {
      evalSegment(curve, segment, step / steps, point, 0);
      const [x, y] = point as unknown as [number, number];
      const last = samples.at(-1) ?? { x, y, length: 0 };
      samples.push({ x, y, length: last.length + Math.hypot(x - last.x, y - last.y) });
    }
  }
  return samples;
}

const samples = sampleTail();
const whole = samples.at(-1)!.length;

/** Returns the point on the tail for a progress from 0 to 1, measured along its length. */
export function pointOnTail(progress: number): { x: number; y: number } {
  const length = progress * whole;
  const next = samples.findIndex((sample) => sample.length >= length);
  const to = samples[next]!;
  if (next === 0) return to;
  const from = samples[next - 1]!;
  const share = (length - from.length) / (to.length - from.length);
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
}
