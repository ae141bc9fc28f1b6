import type { ReactNode, SVGAttributes } from 'react';
import { Rail } from './Rail.tsx';

interface LineRailProps {
  className: string;
  progress: number;
  /** The SVG path of the line, in a box of 260 by 18 units. */
  line: string;
  /** The distance between the ends of the line and the ends of the rail. */
  inset?: number;
  ahead: SVGAttributes<SVGPathElement>;
  played: SVGAttributes<SVGPathElement>;
  /** A CSS class that applies a filter to the played part and to the marker. */
  texture?: string;
  /** Draws the marker at the current position. */
  children?: (x: number) => ReactNode;
}

/** Draws a line as the progress bar of a player. The played part of the line has its own look. */
export const LineRail = ({
  className,
  progress,
  line,
  inset = 2,
  ahead,
  played,
  texture,
  children,
}: LineRailProps) => (
  <Rail className={className} progress={progress}>
    {(units) => {
      const share = units / 260;
      return (
        <>
          <path d={line} {...ahead} />
          <g className={texture}>
            {/* An invisible shape that extends the filter of the texture to the whole rail. */}
            {texture && <path d="M0 0h260v18H0Z" />}
            {/* Draw nothing before playback begins, because a stroke without length still shows its round ends. */}
            {share > 0 && (
              <path
                d={line}
                pathLength={1}
                strokeDasharray={1}
                strokeDashoffset={1 - share}
                {...played}
              />
            )}
            {children?.(inset + (260 - 2 * inset) * share)}
          </g>
        </>
      );
    }}
  </Rail>
);
