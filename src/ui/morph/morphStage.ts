import type { IconSource } from './icon.ts';
import { createPathMorpher, type PathMorpher, type ReducedMotionMode } from './pathMorpher.ts';
import type { SpringOption } from './spring.ts';

/** What a morphing icon shows: either `icon`, or the blend of `from` and `to` at `progress`. */
export interface MorphScene {
  icon?: IconSource | undefined;
  from?: IconSource | undefined;
  to?: IconSource | undefined;
  progress?: number | undefined;
  spring?: SpringOption | undefined;
  reducedMotion?: ReducedMotionMode | undefined;
}

/** Returns the two icons of a blend, or undefined if the scene shows a single icon. */
export function scrubbedIcons({ from, to }: MorphScene) {
  return from !== undefined && to !== undefined ? { from, to } : undefined;
}

export const shownIcon = (scene: MorphScene): IconSource | undefined =>
  scrubbedIcons(scene)?.from ?? scene.icon ?? scene.from ?? scene.to;

/** Draws scenes into a path element, and morphs when the icon changes. */
export function createMorphStage(path: SVGPathElement) {
  let morpher: PathMorpher | undefined;
  let scene: MorphScene = {};
  /** The two icons for which the morpher has already prepared the blend. */
  let shownIcons: { from: IconSource; to: IconSource } | undefined;

  const morpherAt = (icon: IconSource) => (morpher ??= createPathMorpher(path, icon));

  function scrub(from: IconSource, to: IconSource, progress: number) {
    const scrubbed = morpherAt(from);
    if (progress <= 0 || progress >= 1) {
      shownIcons = undefined;
      scrubbed.set(progress <= 0 ? from : to);
      return;
    }
    if (shownIcons?.from !== from || shownIcons.to !== to) scrubbed.set(from);
    shownIcons = { from, to };
    scrubbed.seek(to, progress);
  }

  const stage = {
    show(next: MorphScene) {
      const previous = scene;
      scene = next;
      const first = shownIcon(next);
      if (first === undefined) return;
      morpherAt(first).reducedMotion = next.reducedMotion ?? 'never';

      const pair = scrubbedIcons(next);
      if (pair) scrub(pair.from, pair.to, next.progress ?? 0);
      else if (next.icon !== undefined && (next.icon !== previous.icon || scrubbedIcons(previous)))
        stage.morphTo(next.icon);
    },
    morphTo(icon: IconSource, spring = scene.spring) {
      shownIcons = undefined;
      morpherAt(icon).morphTo(icon, spring);
    },
    set(icon: IconSource) {
      shownIcons = undefined;
      morpherAt(icon).set(icon);
    },
    destroy: () => morpher?.destroy(),
  };
  return stage;
}
