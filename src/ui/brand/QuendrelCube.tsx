import { useEffect, useMemo, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { cubeFrame } from './cubeFrame.ts';
import { moveCube } from './cubeMotion.ts';

/** An animated decoration: a slowly rotating four-dimensional cube, surrounded by floating dots. */
export function QuendrelCube({
  className,
  dataAnim,
  phase = 0,
}: {
  className?: string;
  dataAnim?: string;
  /**
   * The time in the animation, in seconds, at which the cube starts. With reduced motion, the cube stays at this
   * position.
   */
  phase?: number;
}) {
  const drawing = useRef<SVGSVGElement>(null);
  const still = useReducedMotion();
  const layers = useMemo(() => cubeFrame(phase), [phase]);
  useEffect(() => (still ? undefined : moveCube(drawing.current!, phase)), [still, phase]);
  return (
    <svg
      ref={drawing}
      className={cn('vl-brand-cube', className)}
      viewBox="-50 -50 100 100"
      data-anim={dataAnim}
      aria-hidden
      focusable="false"
    >
      {layers.map((layer) => (
        <path key={layer.className} className={layer.className} d={layer.data} />
      ))}
    </svg>
  );
}
