/*
 * Holds the SVG drawings for the chart shapes. Apart from the plain ring, each draws an empty
 * track first and puts a coloured copy on top, which a mask, a clip path or the opacity limits to
 * the value. Linear drawings are 200 units wide, so 1 % is 2 units. The callers must pass a value
 * from 0 to 100 and an `id` that no other chart on the page uses.
 */
import type { SVGProps } from 'react';
import { clamp } from '#base/clamp.ts';

interface DrawingProps {
  /** A prefix for the ids of gradients and masks, which must be unique on the page. */
  id: string;
  /** A percentage. */
  value: number;
  shape: string;
}

const track = 'vl-progress-chart__track';

/** Defines a gradient with the three colours of the chart. */
const Gradient = (line: SVGProps<SVGLinearGradientElement>) => (
  <linearGradient {...line}>
    <stop offset="0" className="vl-progress-chart__start" />
    <stop offset="0.5" className="vl-progress-chart__middle" />
    <stop offset="1" className="vl-progress-chart__end" />
  </linearGradient>
);

/** Defines a gradient that begins at the left edge of the drawing and is `length` units long. */
const RailGradient = ({ id, length }: { id: string; length: number }) => (
  <Gradient id={id} gradientUnits="userSpaceOnUse" x1="0" x2={length} />
);

/**
 * The gauge starts at the lower left and runs clockwise for 270 degrees around (50, 50), leaving a
 * gap at the bottom. The full circle starts at the top and consists of two half arcs, because SVG
 * draws nothing for an arc that ends where it starts.
 */
const circles: Record<string, string> = {
  gauge: 'M23.837 76.163A37 37 0 1 1 76.163 76.163',
  full: 'M50 13a37 37 0 1 1 0 74a37 37 0 1 1 0 -74',
};
/**
 * Shapes without their own path get the full circle. `pathLength` makes the whole path count as
 * 100, so a dash of `value` units covers exactly that percentage, whatever the real length.
 */
const circleOf = (shape: string) => ({ d: circles[shape] ?? circles.full, pathLength: 100 });

/** Draws only the empty ring. `chart.css` draws its filled part, because an SVG gradient can't follow a circle. */
export const Ring = ({ shape }: DrawingProps) => <path className={track} {...circleOf(shape)} />;

/**
 * The coloured path is always complete, and the mask reveals its beginning. The dash pattern can't
 * go on the coloured path itself if `chart.css` is to remain free to style its strokes.
 */
export const Segments = ({ id, value, shape }: DrawingProps) => (
  <>
    <Ring id={id} value={value} shape={shape} />
    {value > 0 && (
      <>
        <Gradient id={`${id}-gradient`} x2="1" y2="1" />
        <mask id={`${id}-mask`}>
          <path
            {...circleOf(shape)}
            fill="none"
            stroke="white"
            strokeWidth="10"
            strokeDasharray={`${value} 100`}
          />
        </mask>
        <path
          className="vl-progress-chart__fill"
          {...circleOf(shape)}
          stroke={`url(#${id}-gradient)`}
          mask={`url(#${id}-mask)`}
        />
      </>
    )}
  </>
);

/**
 * The gradient spans the full 200 units and the clip path uncovers its left part. At 50 %, 100
 * units are visible, and the end colour is not reached.
 */
export function Bar({ id, value }: DrawingProps) {
  const bar = { y: 14, width: 200, height: 12, rx: 6 };
  return (
    <>
      <rect className={track} {...bar} />
      {value > 0 && (
        <>
          <Gradient id={`${id}-gradient`} />
          <clipPath id={`${id}-bar`}>
            <rect {...bar} width={2 * value} />
          </clipPath>
          <rect {...bar} fill={`url(#${id}-gradient)`} clipPath={`url(#${id}-bar)`} />
        </>
      )}
    </>
  );
}

/**
 * Here the gradient is as long as the filled part, so all three colours show at any value above 0.
 * The radius is at most half the filled width: at 3 % the width is 6 and the radius 3.
 */
export function Capsule({ id, value }: DrawingProps) {
  const capsule = { y: 12, width: 200, height: 16 };
  return (
    <>
      <rect className={`${track} vl-progress-chart__capsule-track`} {...capsule} rx="8" />
      {value > 0 && (
        <>
          <RailGradient id={`${id}-rail`} length={2 * value} />
          <clipPath id={`${id}-rail-clip`}>
            <rect {...capsule} width={2 * value} rx={Math.min(8, value)} />
          </clipPath>
          <g clipPath={`url(#${id}-rail-clip)`}>
            <rect {...capsule} rx="8" fill={`url(#${id}-rail)`} />
            <rect className="vl-progress-chart__shine" x="3" y="14" width="194" height="4" rx="2" />
          </g>
        </>
      )}
    </>
  );
}

/** Draws a row of cells. The last filled cell may be filled only in part. */
export function Cells({ id, value, shape }: DrawingProps) {
  // The cells are spread so that the first starts at 0 and the last ends at 200. With 10 cells of
  // 16 units, they start 184 / 9 ≈ 20.4 units apart. At 25 % the clip ends at 50, inside the third
  // cell, which covers about 40.9 to 56.9. The cells are defined once and used for both track and
  // fill, and the gradient runs across the row instead of restarting in each cell.
  const { count, width, rx } =
    shape === 'ticks' ? { count: 32, width: 3.5, rx: 1.75 } : { count: 10, width: 16, rx: 4 };
  return (
    <>
      <defs>
        <g id={`${id}-cells`}>
          {Array.from({ length: count }, (_, cell) => (
            <rect
              key={cell}
              x={(cell * (200 - width)) / (count - 1)}
              y="12"
              width={width}
              height="16"
              rx={rx}
            />
          ))}
        </g>
      </defs>
      <use className={track} href={`#${id}-cells`} />
      {value > 0 && (
        <>
          <RailGradient id={`${id}-rail`} length={2 * value} />
          <clipPath id={`${id}-rail-clip`}>
            <rect width={2 * value} height="40" />
          </clipPath>
          <g clipPath={`url(#${id}-rail-clip)`}>
            <use href={`#${id}-cells`} fill={`url(#${id}-rail)`} />
          </g>
        </>
      )}
    </>
  );
}

/** Draws 50 dots in two rows. Each dot stands for 2 %. */
export const Dots = ({ id, value }: DrawingProps) => (
  <>
    <RailGradient id={`${id}-dots`} length={200} />
    {Array.from({ length: 50 }, (_, dot) => {
      // Dots 0 to 24 form the upper row and 25 to 49 the lower one, so the upper row is full at 50
      // %. The opacity below is the share of a dot that is reached: at 37 %, dot 18 gets 18.5 - 18
      // = 0.5.
      const place = { cx: 4 + (dot % 25) * 8, cy: 12 + Math.floor(dot / 25) * 16, r: 3 };
      return (
        <g key={dot}>
          <circle className={track} {...place} />
          <circle {...place} fill={`url(#${id}-dots)`} opacity={clamp(value / 2 - dot, 0, 1)} />
        </g>
      );
    })}
  </>
);
