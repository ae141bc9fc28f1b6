/*
 * Computes the outlines of a morph at a given progress. The buffers are created once and
 * overwritten for each progress, so they must come from the same plan, in the order of its items.
 */
import type { MorphPlan } from './plan.ts';

/** Creates the buffers for the outlines of a running morph. */
export function createMorphFrames({ items, n }: MorphPlan): Float64Array[] {
  return items.map(() => new Float64Array(2 * n));
}

/** Writes the outlines at progress `t` into `frames`. With a spring, `t` may exceed 1. */
export function interpolateMorph({ items }: MorphPlan, t: number, frames: Float64Array[]): void {
  for (let i = 0; i < items.length; i++) {
    const { sourceCentre, targetCentre, sourceShape, targetShape, theta, lnSigma, block } =
      items[i]!;
    // Interpolating the logarithm makes growth even and keeps the scale above 0, even if `t`
    // exceeds 1. For a final scale of 4, it is 2 halfway.
    const scale = Math.exp(lnSigma * t);
    const cos = scale * Math.cos(theta * t);
    const sin = scale * Math.sin(theta * t);

    let x = sourceCentre.x;
    let y = sourceCentre.y;
    if (block) {
      // At `t` = 0, the terms with `offset` cancel out, so the outline begins at its source
      // centre.
      const { offset, drift } = block;
      x += drift.x * t + offset.x * cos - offset.y * sin - offset.x;
      y += drift.y * t + offset.x * sin + offset.y * cos - offset.y;
    } else {
      x += (targetCentre.x - x) * t;
      y += (targetCentre.y - y) * t;
    }

    const frame = frames[i]!;
    for (let j = 0; j < frame.length; j += 2) {
      const px = sourceShape[j]! + (targetShape[j]! - sourceShape[j]!) * t;
      const py = sourceShape[j + 1]! + (targetShape[j + 1]! - sourceShape[j + 1]!) * t;
      frame[j] = x + px * cos - py * sin;
      frame[j + 1] = y + px * sin + py * cos;
    }
  }
}
