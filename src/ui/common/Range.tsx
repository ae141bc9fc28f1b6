/*
 * Passes the filled share of a range input to the style sheet as a CSS variable.
 */
import type { ComponentProps } from 'react';
import { clamp } from '#base/clamp.ts';
import { cn } from '#ui/base/cn.ts';

interface RangeProps extends Omit<ComponentProps<'input'>, 'type' | 'min' | 'max' | 'value'> {
  min?: number;
  max?: number;
  value: number;
}

/** A slider whose track is filled up to its thumb. */
export function Range({ min = 0, max = 100, value, className, style, ...attributes }: RangeProps) {
  // A value of 30 between 20 and 40 gives 0.5, so 50%. An empty range gives 0 instead of dividing
  // by zero, and `clamp` limits values outside the range.
  const share = max > min ? (value - min) / (max - min) : 0;
  const progress = `${clamp(share, 0, 1) * 100}%`;
  return (
    <input
      {...attributes}
      type="range"
      min={min}
      max={max}
      value={value}
      className={cn('vl-range', className)}
      style={{ ...style, '--vl-range-progress': progress }}
    />
  );
}
