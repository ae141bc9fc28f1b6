import type { ReactNode, SVGAttributes } from 'react';
import { Rail } from './Rail.tsx';

interface LineRailProps {
  className: string;
  progress: number;
  /** Runs along the whole rail. */
  line: string;
  /** How far the line stays from both ends of the rail. */
  inset?: number;
  ahead: SVGAttributes<SVGPathElement>;
  played: SVGAttributes<SVGPathElement>;
  /** The class that gives a texture to all that moves with the player. */
  texture?: string;
  /** Draws what stands where the player is. */
  children?: (x: number) => ReactNode;
}

/** A rail that is one line, painted over as far as it has been played. */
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
            {/* A texture reaches only a little beyond the outlines in its group, whose strokes don't count. */}
            {texture && <path d="M0 0h260v18H0Z" />}
            {/* The round end of a stroke shows even where the stroke has no length. */}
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
