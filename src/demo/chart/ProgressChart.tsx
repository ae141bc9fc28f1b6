/*
 * Draws a percentage as one of several shapes, with one accessible wrapper around them all. The
 * value is first checked and clamped, and this one number then drives the drawing, the angle for
 * the style sheet, the ARIA values and the text. The shape picks a component from two tables, and
 * the table it is in decides the coordinate system. The SVG and the visible text are hidden from
 * screen readers, which get the role, label and value of the wrapper instead.
 */
import { useId } from 'react';
import { clamp } from '#base/clamp.ts';
import './chart.css';
import { Bar, Capsule, Cells, Dots, Ring, Segments } from './chartShapes.tsx';

/**
 * The shapes here share a drawing area of 200 × 40 units that stretches to fit its box. Those in
 * `circularShapes` use 100 × 100 units and keep their proportions. A shape added to either table
 * also becomes part of `ProgressChartShape`.
 */
const linearShapes = { bar: Bar, dots: Dots, capsule: Capsule, ticks: Cells, steps: Cells };
const circularShapes = { ring: Ring, gauge: Ring, segments: Segments };

export type ProgressChartShape = keyof typeof linearShapes | keyof typeof circularShapes;

interface ProgressChartProps {
  /** A percentage. The chart shows a dash if the value is undefined or not a number. */
  value: number | undefined;
  /** The name of the chart for screen readers. */
  label: string;
  shape?: ProgressChartShape;
  /** One of the tones in `chart.css`: "accent", "blue", "warm" or "danger". */
  tone?: string;
  size?: 'lg' | 'md' | 'sm';
  /** A text above the value. */
  caption?: string;
  showValue?: boolean;
}

export function ProgressChart({
  value = NaN,
  label,
  shape = 'ring',
  tone = 'accent',
  size = 'lg',
  caption,
  showValue = true,
}: ProgressChartProps) {
  // Prefixes the ids in the drawing, so that two charts on a page don't use each other's
  // gradients.
  const id = useId();
  // False for NaN, the default for a missing value, and also for infinity. Such a chart is drawn
  // empty, shows a dash and has the role "img", because a meter needs a value.
  const known = Number.isFinite(value);
  // The clamped value isn't rounded. For 0.4 the text is "<1%", since rounding would show 0% on a
  // chart that isn't empty.
  const drawn = known ? clamp(value, 0, 100) : 0;
  const linear = shape in linearShapes;
  const Drawing = { ...linearShapes, ...circularShapes }[shape];
  return (
    <div
      className="vl-progress-chart"
      data-shape={shape}
      data-tone={tone}
      data-size={size}
      data-linear={linear}
      data-show-value={showValue}
      style={{ '--chart-angle': `${drawn * (shape === 'gauge' ? 2.7 : 3.6)}deg` }}
      role={known ? 'meter' : 'img'}
      aria-label={label}
      aria-valuemin={known ? 0 : undefined}
      aria-valuemax={known ? 100 : undefined}
      aria-valuenow={known ? drawn : undefined}
    >
      <svg
        viewBox={linear ? '0 0 200 40' : '0 0 100 100'}
        preserveAspectRatio={linear ? 'none' : undefined}
        aria-hidden
      >
        <Drawing id={id} value={drawn} shape={shape} />
      </svg>
      {(shape === 'ring' || shape === 'gauge') && drawn > 0 && (
        <span className="vl-progress-chart__energy" aria-hidden>
          <span className="vl-progress-chart__arc" />
          <span className="vl-progress-chart__cap vl-progress-chart__cap--start">
            <i />
          </span>
          <span className="vl-progress-chart__cap vl-progress-chart__cap--end">
            <i />
          </span>
        </span>
      )}
      {showValue && (
        <span className="vl-progress-chart__value" aria-hidden>
          {caption && <span className="vl-progress-chart__caption">{caption}</span>}
          {known ? (
            <span>
              {drawn > 0 && drawn < 1 ? '<1' : Math.round(drawn)}
              <small>%</small>
            </span>
          ) : (
            '—'
          )}
        </span>
      )}
    </div>
  );
}
