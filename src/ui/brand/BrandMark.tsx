import { useId } from 'react';
import { markShape } from './markShape.ts';

/** The product's mark. */
export function BrandMark({ size = 32, className }: { size?: number; className?: string }) {
  const ringPaint = `${useId().replace(/[^\w-]/g, '')}-back`;
  return (
    <svg
      className={className}
      width={size}
      height={size}
      viewBox="0 0 64 64"
      fill="none"
      strokeWidth="9.5"
      strokeLinecap="round"
      aria-hidden
      focusable="false"
    >
      <linearGradient id={ringPaint} gradientUnits="userSpaceOnUse" x1="50" y1="24" x2="46" y2="46">
        <stop stopColor="rgb(var(--vl-brand-mark-depth))" />
        <stop offset="1" stopColor="rgb(var(--vl-brand-mark-accent))" />
      </linearGradient>
      <path d={markShape.ring} stroke={`url(#${ringPaint})`} />
      <path d={markShape.bar} stroke="rgb(var(--vl-brand-mark-accent))" />
    </svg>
  );
}
