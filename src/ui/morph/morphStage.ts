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
export function blendedIcons({ from, to }: MorphScene) {
  return from !== undefined && to !== undefined ? { from, to } : undefined;
}

export const firstIcon = (scene: MorphScene): IconSource | undefined =>
  blendedIcons(scene)?.from ?? scene.icon ?? scene.from ?? scene.to;

/** Draws scenes into a path element, and morphs when the icon changes. */
export function createMorphStage(path: SVGPathElement) {
  let morpher: PathMorpher | undefined;
  let scene: MorphScene = {};
  /** The two icons whose blend the morpher has prepared. */
  let preparedBlend: { from: IconSource; to: IconSource } | undefined;

  const morpherAt = (icon: IconSource) => (morpher ??= createPathMorpher(path, icon));

  function showBlend(from: IconSource, to: IconSource, progress: number) {
    const blending = morpherAt(from);
    if (progress <= 0 || progress >= 1) {
      preparedBlend = undefined;
      blending.set(progress <= 0 ? from : to);
      return;
    }
    const isPrepared = preparedBlend?.from === from && preparedBlend.to === to;
    if (!isPrepared) blending.set(from);
    preparedBlend = { from, to };
    blending.seek(to, progress);
  }

  const stage = {
    show(next: MorphScene) {
      const previous = scene;
      scene = next;
      const first = firstIcon(next);
      if (first === undefined) return;
      morpherAt(first).reducedMotion = next.reducedMotion ?? 'never';

      const pair = blendedIcons(next);
      if (pair) showBlend(pair.from, pair.to, next.progress ?? 0);
      else if (next.icon !== undefined && (next.icon !== previous.icon || blendedIcons(previous)))
        stage.morphTo(next.icon);
    },
    morphTo(icon: IconSource, spring = scene.spring) {
      preparedBlend = undefined;
      morpherAt(icon).morphTo(icon, spring);
    },
    set(icon: IconSource) {
      preparedBlend = undefined;
      morpherAt(icon).set(icon);
    },
    destroy: () => morpher?.destroy(),
  };
  return stage;
}
