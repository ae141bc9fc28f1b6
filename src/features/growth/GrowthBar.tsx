import { clamp } from '#base/clamp.ts';

/** How far something has come that is told in words beside it. */
export const GrowthBar = ({ percent }: { percent: number }) => (
  <span aria-hidden className="block h-1.5 overflow-hidden rounded-full bg-surface">
    <span
      style={{ width: `${clamp(percent, 0, 100)}%` }}
      className="block h-full rounded-full bg-accent transition-[width] duration-300"
    />
  </span>
);
