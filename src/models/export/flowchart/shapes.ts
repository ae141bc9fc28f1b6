/*
 * Turns a finished layout into a flat list of simple shapes, so that a drawing library needs no
 * knowledge of nodes or edges. Coordinates stay those of the layout. The order of the list
 * matters, because later shapes cover earlier ones.
 */
import type { FlowchartLayout, PlacedEdge, PlacedNode } from './layOut.ts';
import { contentGap, type Font, type Point, type TextBlock, textHeight } from './parts.ts';

/** A shape of a flowchart, for any drawing library. `hasLine` gives an area an outline. */
export type Shape =
  | { kind: 'line'; points: Point[] }
  | { kind: 'area'; points: Point[]; fill: string; hasLine: boolean }
  | { kind: 'box'; at: Point; width: number; height: number; radius: number }
  | { kind: 'text'; text: string; font: Font; middle: Point };

export const chartColors = { line: '#568478', node: '#F3F7F6', text: '#202124', paper: '#FFFFFF' };
/**
 * `length` is that of the two slanted sides, and `angle` is in radians between the line and one
 * side.
 */
const arrow = { length: 7, angle: 0.45 };

/** Returns the lines of a text from top to bottom. `y` is the top of the first line. */
const textShapes = ({ lines, font, lineHeight }: TextBlock, x: number, y: number): Shape[] =>
  lines.map((text, index) => ({
    kind: 'text',
    text,
    font,
    middle: { x, y: y + (index + 0.5) * lineHeight },
  }));

function edgeShapes({ points }: PlacedEdge): Shape[] {
  // A route needs at least two points, because its last segment alone sets the direction of the
  // arrow.
  const [before, tip] = points.slice(-2) as [Point, Point];
  const direction = Math.atan2(tip.y - before.y, tip.x - before.x);
  // For a line straight down to (0, 10), the two back corners lie at about (-3, 3.7) and (3, 3.7).
  const sides = [-arrow.angle, arrow.angle].map((turn) => ({
    x: tip.x - arrow.length * Math.cos(direction + turn),
    y: tip.y - arrow.length * Math.sin(direction + turn),
  }));
  return [
    { kind: 'line', points },
    { kind: 'area', points: [tip, ...sides], fill: chartColors.line, hasLine: false },
  ];
}

function nodeShapes(node: PlacedNode): Shape[] {
  const { type, centre, width, height, title, content } = node;
  const { x, y } = centre;
  const [left, top] = [x - width / 2, y - height / 2];
  // The middles of the rectangle's four sides, clockwise from the top. The layout ends its edges
  // on this same diamond, so both must change together.
  const corners = [
    { x, y: top },
    { x: left + width, y },
    { x, y: top + height },
    { x: left, y },
  ];
  // Centres title and content as one block. One line of each takes 15 + 6 + 14 = 35, so the title
  // starts 17.5 above the centre and the content 21 below that start.
  const below = y - textHeight(node) / 2;
  return [
    type === 'decision'
      ? { kind: 'area', points: corners, fill: chartColors.node, hasLine: true }
      : { kind: 'box', at: { x: left, y: top }, width, height, radius: type === 'step' ? 2 : 12 },
    ...textShapes(title, x, below),
    ...(content
      ? textShapes(content, x, below + title.lines.length * title.lineHeight + contentGap)
      : []),
  ];
}

function labelShapes({ label }: PlacedEdge): Shape[] {
  if (!label) return [];
  const { left, top, width, height, text } = label;
  const points = [
    { x: left, y: top },
    { x: left + width, y: top },
    { x: left + width, y: top + height },
    { x: left, y: top + height },
  ];
  // The filled area hides lines that run behind the text. The 4 equals `labelPadding` in
  // `parts.ts` and has to follow it, or the text is no longer centred vertically.
  return [
    { kind: 'area', points, fill: chartColors.paper, hasLine: false },
    ...textShapes(text, left + width / 2, top + 4),
  ];
}

/** Returns the shapes in drawing order: edges first, then nodes, then the labels of the edges. */
export const shapesOf = ({ nodes, edges }: FlowchartLayout): Shape[] => [
  ...edges.flatMap(edgeShapes),
  ...nodes.flatMap(nodeShapes),
  ...edges.flatMap(labelShapes),
];
