import { clamp } from '#base/clamp.ts';

/** Shows progress as a bar. Screen readers skip the bar, because a text beside it gives the numbers. */
export const GrowthBar = ({ percent }: { percent: number }) => (
  <span aria-hidden className="block h-1.5 overflow-hidden rounded-full bg-surface">
    <span
      style={{ width: `${clamp(percent, 0, 100)}%` }}
      className="block h-full rounded-full bg-accent transition-[width] duration-300"
    />
  </span>
);
