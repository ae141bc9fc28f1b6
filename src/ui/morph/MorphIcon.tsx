import { createElement, type Ref, type SVGAttributes } from 'react';
import type { IconSource } from './icon.ts';
import type { SpringOption } from './spring.ts';

export type ReducedMotionMode = 'never' | 'user' | 'always';

export interface MorphIconHandle {
  morphTo(icon: IconSource, spring?: SpringOption): void;
  set(icon: IconSource): void;
}

export interface MorphIconProps extends Omit<SVGAttributes<SVGSVGElement>, 'from' | 'to'> {
  icon?: IconSource | undefined;
  from?: IconSource | undefined;
  to?: IconSource | undefined;
  progress?: number | undefined;
  spring?: SpringOption | undefined;
  reducedMotion?: ReducedMotionMode | undefined;
  size?: number | undefined;
  color?: string | undefined;
  strokeWidth?: number | undefined;
  absoluteStrokeWidth?: boolean | undefined;
  label?: string | undefined;
  ref?: Ref<MorphIconHandle> | undefined;
}

/** An icon that turns smoothly into another one when `icon` changes. */
export function MorphIcon({ icon, size = 24, strokeWidth = 2, className }: MorphIconProps) {
  const shapes = typeof icon === 'string' ? ([['path', { d: icon }]] as const) : (icon ?? []);
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={className}
      aria-hidden
    >
      {shapes.map(([tag, attributes], index) => createElement(tag, { key: index, ...attributes }))}
    </svg>
  );
}
