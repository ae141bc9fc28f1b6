import { createMorphFrames, interpolateMorph } from './blend.ts';
import type { IconNodes, IconSource } from './icon.ts';
import { buildMorph, type MorphPlan } from './plan.ts';
import { resampleIcon, type SampledSubpath } from './resample.ts';
import { serializeCubics, serializePolylines } from './serialize.ts';
import { iconToSubpaths } from './shapes.ts';

/** Caches the result for each list of shapes, as long as that list is in use. Results for path data aren't cached. */
function rememberedByNodes<Result>(compute: (icon: IconSource) => Result) {
  const results = new WeakMap<IconNodes, Result>();
  return (icon: IconSource): Result => {
    if (typeof icon === 'string') return compute(icon);
    let result = results.get(icon);
    if (result === undefined) results.set(icon, (result = compute(icon)));
    return result;
  };
}

/** Returns the outlines of an icon as points. */
export const iconSamples: (icon: IconSource) => SampledSubpath[] = rememberedByNodes((icon) =>
  resampleIcon(icon),
);

/** Returns the exact path data of an icon that isn't morphing. */
export const iconPathData: (icon: IconSource) => string = rememberedByNodes((icon) =>
  typeof icon === 'string' ? icon : serializeCubics(iconToSubpaths(icon)),
);

const plansFrom = rememberedByNodes((from) =>
  rememberedByNodes((to) => buildMorph(iconSamples(from), iconSamples(to))),
);

export const morphPlanFor = (from: IconSource, to: IconSource): MorphPlan => plansFrom(from)(to);

/** Returns the path data of the blend of two icons at a fixed progress. */
export function staticMorphPathData(from: IconSource, to: IconSource, progress: number): string {
  if (progress <= 0) return iconPathData(from);
  if (progress >= 1) return iconPathData(to);
  const plan = buildMorph(resampleIcon(from), resampleIcon(to));
  const frames = createMorphFrames(plan);
  interpolateMorph(plan, progress, frames);
  return serializePolylines(
    frames,
    plan.items.map(({ closed }) => closed),
  );
}
