/*
 * Calculates where the parts of a flowchart go, and leaves the drawing to others. `layOut`
 * measures nodes and labels with the given part maker, hands their sizes to dagre, and reads back
 * centres and routes. The ends of the routes are then moved to the outlines of diamonds, labels
 * are put beside their edges, and the bounds are taken around all of it.
 */
import { Graph, layout } from '@dagrejs/dagre';
import type { SummarySection } from '#models/summary/records.ts';
import type { LabelPart, NodePart, Point, partMaker } from './parts.ts';

export type PlacedNode = NodePart & { centre: Point };
type PlacedLabel = LabelPart & { left: number; top: number };
export interface PlacedEdge {
  points: Point[];
  label?: PlacedLabel;
}

/** A flowchart with the positions of its nodes, edges and labels. */
export interface FlowchartLayout {
  /**
   * The corner of the drawing area in the coordinates of the nodes. It can differ from 0, so a
   * drawing has to be shifted by it.
   */
  left: number;
  top: number;
  width: number;
  height: number;
  nodes: PlacedNode[];
  edges: PlacedEdge[];
}

const margin = 4;

/** Moves the end of an edge from the rectangle around a diamond to the diamond's outline. */
function meetOutline(point: Point, { type, centre, width, height }: PlacedNode): Point {
  if (type !== 'decision') return point;
  const [x, y] = [point.x - centre.x, point.y - centre.y];
  // `far` is 1 on the diamond's outline and larger outside it. With a width of 220 and a height of
  // 100, the offset (55, -50) gives 0.5 + 1 = 1.5, and dividing by that moves the point to about
  // (36.7, -33.3).
  const far = Math.abs(x) / (width / 2) + Math.abs(y) / (height / 2);
  // The centre has no direction to move in, and dividing by 0 would give NaN.
  return far === 0 ? point : { x: centre.x + x / far, y: centre.y + y / far };
}

function placeLabel(label: LabelPart, points: readonly Point[]): PlacedLabel {
  // Of five points this takes the third, and of two points the second.
  const { x, y } = points[Math.floor(points.length / 2)]!;
  return { ...label, left: x + 5, top: y - label.height / 2 };
}

/**
 * Two opposite corners are enough to find the smallest and largest coordinates.
 */
const cornersOf = ({ centre: { x, y }, width, height }: PlacedNode): Point[] => [
  { x: x - width / 2, y: y - height / 2 },
  { x: x + width / 2, y: y + height / 2 },
];

function boundsOf(nodes: readonly PlacedNode[], edges: readonly PlacedEdge[]) {
  const corners = [
    ...nodes.flatMap(cornersOf),
    ...edges.flatMap(({ points }) => points),
    ...edges.flatMap(({ label }) =>
      label
        ? [
            { x: label.left, y: label.top },
            { x: label.left + label.width, y: label.top + label.height },
          ]
        : [],
    ),
  ];
  const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
  // `left` and `top` already include one margin, so the size adds only the other. Coordinates from
  // 0 to 100 give a left of -4 and a width of 108.
  const [left, top] = [Math.min(...xs) - margin, Math.min(...ys) - margin];
  return {
    left,
    top,
    width: Math.max(...xs) - left + margin,
    height: Math.max(...ys) - top + margin,
  };
}

/** Arranges a flowchart from top to bottom. */
export function layOut(
  { nodes, edges }: SummarySection<'flowchart'>,
  make: ReturnType<typeof partMaker>,
): FlowchartLayout {
  // Two nodes can be joined by several edges, which a simple graph would merge into one.
  const graph = new Graph({ multigraph: true });
  graph.setGraph({ rankdir: 'TB', ranksep: 36, nodesep: 32, edgesep: 20 });
  const parts = new Map(nodes.map((node) => [node.id, make.node(node)]));
  for (const [id, { width, height }] of parts) graph.setNode(id, { width, height });

  // An edge can refer to a node that doesn't exist. Such an edge is left out.
  const drawn = edges
    .filter(({ from, to }) => parts.has(from) && parts.has(to))
    .map(({ from, to, label }, index) => {
      const part = label ? make.label(label) : undefined;
      // The index makes the name unique, so that parallel edges keep their own routes and labels.
      const edge = { v: from, w: to, name: `e${index}` };
      graph.setEdge(edge, { width: part?.width ?? 0, height: part?.height ?? 0 });
      return { from, to, part, edge };
    });
  // Writes the positions into `graph`, so centres and routes can only be read after this call.
  layout(graph);

  const placed = new Map<string, PlacedNode>();
  for (const [id, part] of parts) {
    const { x, y } = graph.node(id);
    placed.set(id, { ...part, centre: { x, y } });
  }
  const placedEdges = drawn.map(({ from, to, part, edge }): PlacedEdge => {
    const route = graph.edge(edge).points;
    const points = [
      meetOutline(route[0]!, placed.get(from)!),
      ...route.slice(1, -1),
      meetOutline(route.at(-1)!, placed.get(to)!),
    ];
    return { points, label: part && placeLabel(part, points) };
  });
  const placedNodes = [...placed.values()];
  return { ...boundsOf(placedNodes, placedEdges), nodes: placedNodes, edges: placedEdges };
}
