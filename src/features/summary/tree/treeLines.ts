/** A line of a tree, as an SVG path in pixels, relative to the tree's element. */
export interface TreeLine {
  path: string;
  /** Red, green and blue, separated by commas. */
  color: string;
  /** The vertical range in which the line fades in. */
  fade?: [from: number, to: number];
}

interface LayerOfLines {
  alpha: number;
  groups: { lines: TreeLine[]; clip?: { x: number; y: number; width: number; height: number } }[];
}

export interface TreeDrawing {
  width: number;
  height: number;
  lineWidth: number;
  /** The horizontal position at which the lines end. The canvas needs to be only this wide. */
  reach: number;
  /** Lines of the same layer don't look darker where they overlap. */
  layers: LayerOfLines[];
}

const longestFade = 14;

/** Returns a vertical line, or an empty list if the line would be too short to be seen. */
export function lineDown(
  x: number,
  [from, to]: [number, number],
  color: string,
  fades: boolean,
): TreeLine[] {
  const length = to - from;
  if (length < 0.5) return [];
  const fade = Math.min(longestFade, length / 2);
  return [
    {
      path: `M${x} ${from}V${to}`,
      color,
      fade: fades && fade > 0.5 ? [from, from + fade] : undefined,
    },
  ];
}

/** Returns a line that leaves a trunk at `x` in a bend and ends at `to`. */
export function elbow(
  x: number,
  { forkY, radius, to }: { forkY: number; radius: number; to: number },
  color: string,
): TreeLine[] {
  const bend =
    radius > 0.5 ? `M${x} ${forkY - radius}A${radius} ${radius} 0 0 0 ${x + radius} ${forkY}` : '';
  const end = x + (bend ? radius : 0);
  const way = to > end ? `${bend || `M${x} ${forkY}`}H${to}` : bend;
  return way ? [{ path: way, color }] : [];
}
