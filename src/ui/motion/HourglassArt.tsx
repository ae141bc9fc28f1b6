/*
 * Draws an hourglass as a single SVG on a 24 by 24 grid, with the two halves of the glass meeting
 * at (12, 12). The classes on the sand and the frame are the hooks for styling and motion, as the
 * component itself holds no state or timing.
 */
import { cn } from '#ui/base/cn.ts';

/** An animated hourglass, shown during work that takes long. */
export function HourglassArt({
  size = 24,
  strokeWidth = 2,
  className,
}: {
  /**
   * Scales the whole drawing, because the grid stays the same.
   */
  size?: number;
  /**
   * Measured in grid units, so a width of 2 appears as 4 pixels at size 48.
   */
  strokeWidth?: number;
  className?: string;
}) {
  return (
    <svg
      className={cn('overflow-visible', className)}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      <path
        className="vl-state-art__sand vl-state-art__sand-top"
        d="M8.4 5.4H15.6V6.6L12 10.2L8.4 6.6Z"
      />
      <g className="vl-state-art__frame">
        <g className="vl-state-art__sand vl-state-art__sand-stream">
          <circle cx="12" cy="12.8" r="0.7" />
          <circle cx="12" cy="12.8" r="0.7" />
        </g>
        <path
          className="vl-state-art__sand vl-state-art__sand-bottom"
          d="M8.2 20.8C8.9 19 10.4 18 12 18S15.1 19 15.8 20.8Z"
        />
        <path d="M5 22H19M5 2H19" />
        <path d="M7 22V17.9Q7 17 7.6 16.4L12 12L16.4 16.4Q17 17 17 17.9V22" />
        <path d="M7 2V6.1Q7 7 7.6 7.6L12 12L16.4 7.6Q17 7 17 6.1V2" />
      </g>
    </svg>
  );
}
