import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import { createMorphFrames, interpolateMorph } from './blend.ts';
import { addMorphFrameCallback, removeMorphFrameCallback } from './frameLoop.ts';
import type { IconSource } from './icon.ts';
import { iconPathData, iconSamples, morphPlanFor } from './iconCache.ts';
import { buildMorph, type MorphPlan } from './plan.ts';
import { serializePolylines } from './serialize.ts';
import { MorphSpring, springParams, type SpringOption } from './spring.ts';

/**
 * When an icon changes without an animation: `never`, `always`, or with `user` only if the user prefers reduced motion.
 */
export type ReducedMotionMode = 'never' | 'user' | 'always';

export interface PathMorpher {
  /** Morphs into the icon, starting from the shape that is currently visible. */
  morphTo(icon: IconSource, spring?: SpringOption): void;
  /** Shows the icon without an animation. */
  set(icon: IconSource): void;
  /** Shows the blend of the last icon and this icon at a fixed progress. */
  seek(icon: IconSource, progress: number): void;
  progress: number;
  reducedMotion: ReducedMotionMode;
  destroy(): void;
}

interface Blend {
  plan: MorphPlan;
  frames: Float64Array[];
  closedFlags: boolean[];
}

/**
 * Draws an icon into a path element, and morphs it into other icons. After a morph, the path is exactly that of the new
 * icon.
 */
export function createPathMorpher(
  path: SVGPathElement,
  icon: IconSource,
  { reducedMotion = 'never' }: { reducedMotion?: ReducedMotionMode } = {},
): PathMorpher {
  const spring = new MorphSpring();
  /** The icon that the path shows, or into which it morphs. */
  let target = icon;
  /** Set while the path shows a shape between two icons. */
  let blend: Blend | undefined;
  let shownProgress = 1;
  /** Whether the spring moves the blend. Without it, the blend stays at the progress that `seek` has set. */
  let running = false;
  let destroyed = false;

  function render(progress: number) {
    if (!blend) return;
    shownProgress = progress;
    interpolateMorph(blend.plan, progress, blend.frames);
    path.setAttribute('d', serializePolylines(blend.frames, blend.closedFlags));
  }

  function finishMorph() {
    blend = undefined;
    shownProgress = 1;
    spring.settle();
    path.setAttribute('d', iconPathData(target));
  }

  function stop() {
    running = false;
    removeMorphFrameCallback(advance);
  }

  function advance(seconds: number) {
    const atRest = spring.step(seconds);
    render(spring.progress);
    if (!atRest) return;
    stop();
    finishMorph();
  }

  function prepare(next: IconSource) {
    const plan = blend
      ? buildMorph(shapeOnScreen(blend), iconSamples(next))
      : morphPlanFor(target, next);
    const frames = createMorphFrames(plan);
    // Calculate the first frame now, because another morph may start from this shape before the frame is drawn.
    interpolateMorph(plan, 0, frames);
    blend = { plan, frames, closedFlags: plan.items.map(({ closed }) => closed) };
    target = next;
  }

  const morpher: PathMorpher = {
    reducedMotion,
    morphTo(next, option) {
      if (destroyed || (next === target && (running || !blend))) return;
      const { reducedMotion: mode } = morpher;
      if (mode === 'always' || (mode === 'user' && prefersReducedMotion())) {
        morpher.set(next);
        return;
      }
      prepare(next);
      const { stiffness, damping } = springParams(option);
      spring.config(stiffness, damping);
      spring.start();
      running = true;
      addMorphFrameCallback(advance);
    },
    set(next) {
      if (destroyed) return;
      stop();
      target = next;
      finishMorph();
    },
    seek(next, progress) {
      if (destroyed) return;
      if (!blend || next !== target) prepare(next);
      stop();
      spring.velocity = 0;
      render(progress);
    },
    get progress() {
      return shownProgress;
    },
    set progress(progress) {
      morpher.seek(target, progress);
    },
    destroy() {
      stop();
      destroyed = true;
      blend = undefined;
    },
  };
  finishMorph();
  return morpher;
}

const shapeOnScreen = ({ frames, closedFlags }: Blend) =>
  frames.map((pts, i) => ({ pts, closed: closedFlags[i]! }));
