/*
 * Draws the ring and then the bar of `markShape`, each as two strokes: a wide translucent one in
 * the shadow colour, and a narrower one with a gradient on top. The bar comes last, so it covers
 * the ring where they cross. Colours come from CSS variables, while the gradients and the filter
 * are referenced by ids that belong to one instance.
 */
import { useId } from 'react';
import { markShape } from './markShape.ts';

const color = (name: string) => `rgb(var(--vl-brand-mark-${name}))`;

/**
 * Both gradients share these x values in view box units. Each adds its own y1 and y2, so one runs
 * downwards from left to right and the other upwards.
 */
const across = { gradientUnits: 'userSpaceOnUse', x1: '18', x2: '46' } as const;

/**
 * The offset is the React key, so the offsets within one gradient must differ.
 */
const Stops = ({ at }: { at: [offset: number, name: string][] }) =>
  at.map(([offset, name]) => <stop key={offset} offset={offset} stopColor={color(name)} />);

/** The product's logo: a bar that crosses an open ring. */
export function BrandMark({ size = 32, className }: { size?: number; className?: string }) {
  // Ids from `useId` can contain characters such as colons, which are awkward inside `url(#...)`.
  // Without an id per instance, several logos on a page would refer to the same definitions.
  const id = useId().replace(/[^\w-]/g, '');
  return (
    <svg
      className={className}
      width={size}
      height={size}
      viewBox="0 0 64 64"
      fill="none"
      aria-hidden
      focusable="false"
    >
      <linearGradient id={`${id}-back`} {...across} y1="18" y2="46">
        <Stops
          at={[
            [0, 'accent'],
            [0.56, 'depth'],
            [1, 'accent'],
          ]}
        />
      </linearGradient>
      <linearGradient id={`${id}-front`} {...across} y1="46" y2="18">
        <Stops
          at={[
            [0, 'void'],
            [0.34, 'accent'],
            [0.68, 'void'],
            [1, 'void'],
          ]}
        />
      </linearGradient>
      <filter
        id={`${id}-depth`}
        filterUnits="userSpaceOnUse"
        x="0"
        y="0"
        width="64"
        height="64"
        colorInterpolationFilters="sRGB"
      >
        <feDropShadow
          dx="0"
          dy="0.9"
          stdDeviation="0.7"
          floodColor={color('shadow')}
          floodOpacity="0.28"
        />
        <feDropShadow
          dx="0"
          dy="2.6"
          stdDeviation="2.1"
          floodColor={color('shadow')}
          floodOpacity="0.18"
        />
      </filter>
      <g strokeLinecap="round" strokeLinejoin="round" filter={`url(#${id}-depth)`}>
        <path d={markShape.ring} stroke={color('shadow')} strokeWidth="12.5" opacity="0.42" />
        <path d={markShape.ring} stroke={`url(#${id}-back)`} strokeWidth="10" />
        <path d={markShape.bar} stroke={color('shadow')} strokeWidth="12.5" opacity="0.48" />
        <path d={markShape.bar} stroke={`url(#${id}-front)`} strokeWidth="10" />
      </g>
    </svg>
  );
}
