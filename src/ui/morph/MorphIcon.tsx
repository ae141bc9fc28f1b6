/*
 * Draws an icon as a single SVG path and leaves its animation to a stage that works on the path
 * element outside React. The first render computes the path data itself. Afterwards, changed props
 * reach the stage through a layout effect, and the ref handle calls the same stage directly.
 */
import {
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  type Ref,
  type SVGAttributes,
} from 'react';
import type { IconSource } from './icon.ts';
import { iconPathData, staticMorphPathData } from './iconCache.ts';
import { createMorphStage, blendedIcons, firstIcon, type MorphScene } from './morphStage.ts';
import type { SpringOption } from './spring.ts';

export interface MorphIconHandle {
  morphTo(icon: IconSource, spring?: SpringOption): void;
  set(icon: IconSource): void;
}

/**
 * The names of the scene replace the SVG attributes of the same name, such as `from` and `to`.
 */
export interface MorphIconProps
  extends MorphScene, Omit<SVGAttributes<SVGSVGElement>, keyof MorphScene> {
  size?: number | undefined;
  /** Keeps the line at the same width in pixels, whatever the size of the icon. */
  absoluteStrokeWidth?: boolean | undefined;
  strokeWidth?: number | undefined;
  /** The accessible name. Screen readers skip an icon without a label. */
  label?: string | undefined;
  ref?: Ref<MorphIconHandle> | undefined;
}

/**
 * An icon that morphs into another icon when `icon` changes. With `from` and `to`, it shows the blend of both at
 * `progress`.
 */
export function MorphIcon({
  icon,
  from,
  to,
  progress,
  spring,
  reducedMotion,
  size = 24,
  color = 'currentColor',
  strokeWidth = 2,
  absoluteStrokeWidth = false,
  label,
  ref,
  ...attributes
}: MorphIconProps) {
  const path = useRef<SVGPathElement>(null);
  const stage = useRef<ReturnType<typeof createMorphStage>>(undefined);
  // This value stays the same for good. React therefore sees no change of `d` in later renders,
  // and doesn't overwrite the shape of a running morph.
  const [firstPathData] = useState(() => pathDataOf({ icon, from, to, progress }));

  // Has to stand before the effect that calls `show`, because effects run in the order of their
  // declaration.
  useLayoutEffect(() => {
    stage.current = createMorphStage(path.current!);
    return () => {
      stage.current?.destroy();
      stage.current = undefined;
    };
  }, []);
  // Icons are compared by identity, so an icon that is built anew in each render calls `show` each
  // time.
  useLayoutEffect(() => {
    stage.current?.show({ icon, from, to, progress, spring, reducedMotion });
  }, [icon, from, to, progress, spring, reducedMotion]);
  // The methods look up the stage when they are called, so the handle never needs renewing, and
  // does nothing after unmounting.
  useImperativeHandle(
    ref,
    () => ({
      morphTo: (next, option) => stage.current?.morphTo(next, option),
      set: (next) => stage.current?.set(next),
    }),
    [],
  );

  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={absoluteStrokeWidth ? (strokeWidth * 24) / size : strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      overflow="visible"
      {...(label ? { role: 'img' } : { 'aria-hidden': true })}
      {...attributes}
    >
      {label && <title>{label}</title>}
      <path ref={path} d={firstPathData} />
    </svg>
  );
}

/**
 * A blend takes precedence over a single icon. Without either, the path is empty.
 */
function pathDataOf(scene: MorphScene) {
  const pair = blendedIcons(scene);
  if (pair) return staticMorphPathData(pair.from, pair.to, scene.progress ?? 0);
  const icon = firstIcon(scene);
  return icon === undefined ? '' : iconPathData(icon);
}
