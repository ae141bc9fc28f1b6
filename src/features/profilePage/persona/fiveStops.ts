/** Returns five values that are spread over the scale. */
export function fiveStopValues(min: number, max: number): number[] {
  const middle = Math.round((min + max) / 2);
  return [min, Math.floor((min + middle) / 2), middle, Math.ceil((middle + max) / 2), max];
}

/** Returns the index of the stop that is nearest to the value. If two are equally near, the middle one is preferred. */
export function nearestStop(stops: readonly number[], value: number): number {
  const distance = (at: number) => Math.abs(stops[at]! - value);
  return stops.reduce((best, _, at) => (distance(at) < distance(best) ? at : best), 2);
}

export type Lean = 'left' | 'mid' | 'right';

/** Returns the side to which an answer leans. */
export function leanOf(value: number, min: number, max: number): Lean {
  const middle = (min + max) / 2;
  if (value === middle) return 'mid';
  return value < middle ? 'left' : 'right';
}
