/** One line of a tree, as a path in pixels of the flow element. */
export interface TreeLine {
  path: string;
  /** Red, green and blue. */
  color: string;
  /** From where to where it comes out of nothing, downwards. */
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
  /** How far the lines reach to the right, which is a small part of the width. */
  reach: number;
  /** Lines of one layer do not darken each other where they meet. */
  layers: LayerOfLines[];
}

const longestFade = 14;

/** A line down, unless it is too short to be seen. */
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

/** Leaves a trunk in a bend, and goes on to what it leads to. */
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
