type Point = readonly [x: number, y: number];

const axisSteps = [1, 2, 4, 6, 8, 12, 16, 24];

/** Returns the end of the axis in hours. Most steps are even, because the middle of the axis has a label, too. */
export function reviewAxisMax(mostHours: number): number {
  const step = axisSteps.find((hours) => hours >= mostHours);
  return step ?? Math.ceil(mostHours / 24) * 24;
}

/** Returns an SVG path that connects the points with smooth curves. No curve goes above or below its two points. */
export function smoothLine(points: readonly Point[]): string {
  const curves = points.slice(1).map(([x, y], index) => {
    const [previousX, previousY] = points[index]!;
    const bend = (x - previousX) * 0.38;
    return `C${previousX + bend},${previousY} ${x - bend},${y} ${x},${y}`;
  });
  return `M${points[0]?.join()}${curves.join('')}`;
}
