import { clamp } from '#base/clamp.ts';
import { edgeKey, type GraphEdge, type GraphSubject } from './graphPerson.ts';
import { edgeCurve, type GraphPoint } from './layoutPeopleGraph.ts';

/**
 * How close the pointer must be, in pixels: `on` a person, near the `line` of an edge, or `beside` a person if no edge
 * is near.
 */
const reaches = { on: 12, line: 7, beside: 22 };

/** A curved edge is treated as this number of straight pieces. */
const pieces = 8;

interface Piece {
  subject: GraphSubject;
  from: GraphPoint;
  to: GraphPoint;
}

function piecesOf(edge: GraphEdge, from: GraphPoint, to: GraphPoint): Piece[] {
  const subject: GraphSubject = { kind: 'edge', key: edgeKey(edge) };
  const { bend } = edgeCurve(from, to);
  const at = (index: number): GraphPoint => {
    const part = index / pieces;
    const [near, middle, far] = [(1 - part) ** 2, 2 * part * (1 - part), part ** 2];
    return {
      x: near * from.x + middle * bend.x + far * to.x,
      y: near * from.y + middle * bend.y + far * to.y,
    };
  };
  return Array.from({ length: pieces }, (_, index) => ({
    subject,
    from: at(index),
    to: at(index + 1),
  }));
}

function distanceTo({ from, to }: Piece, { x, y }: GraphPoint): number {
  const [width, height] = [to.x - from.x, to.y - from.y];
  const along = ((x - from.x) * width + (y - from.y) * height) / (width ** 2 + height ** 2 || 1);
  const part = clamp(along, 0, 1);
  return Math.hypot(from.x + part * width - x, from.y + part * height - y);
}

function closest(all: readonly Piece[], point: GraphPoint) {
  let found: { subject?: GraphSubject; distance: number } = { distance: Infinity };
  for (const piece of all) {
    const distance = distanceTo(piece, point);
    if (distance < found.distance) found = { subject: piece.subject, distance };
  }
  return found;
}

/**
 * Returns a function that finds the person or edge next to the pointer. Needed when people are too close together to be
 * clicked.
 */
export function crowdFinder(
  points: ReadonlyMap<string, GraphPoint>,
  visibleIds: ReadonlySet<string>,
  edges: readonly GraphEdge[],
): (place: GraphPoint, pixel: number) => GraphSubject | undefined {
  const people = [...visibleIds].map((id): Piece => {
    const point = points.get(id)!;
    return { subject: { kind: 'person', id }, from: point, to: point };
  });
  const lines = edges.flatMap((edge) => piecesOf(edge, points.get(edge.a)!, points.get(edge.b)!));
  return (point, pixel) => {
    const person = closest(people, point);
    if (person.distance <= reaches.on * pixel) return person.subject;
    const line = closest(lines, point);
    if (line.distance <= reaches.line * pixel) return line.subject;
    return person.distance <= reaches.beside * pixel ? person.subject : undefined;
  };
}
