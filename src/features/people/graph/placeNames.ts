import { byEvidence, type GraphPerson } from './graphPerson.ts';
import type { GraphPoint } from './layoutPeopleGraph.ts';

const mostNames = 8;

/** How many people can get a name. The names of people with less evidence would mislead. */
const mostTried = 20;

/** Half the height of a dot, and also of a name. */
const dotRadius = 7;

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

const overlaps = (one: Box, other: Box): boolean =>
  one.left < other.right &&
  other.left < one.right &&
  one.top < other.bottom &&
  other.top < one.bottom;

interface PlacedName {
  person: GraphPerson;
  side: 'left' | 'right';
}

/**
 * Chooses the names that fit beside their dots without covering another dot or name. Only the people with the most
 * evidence get a name.
 */
export function placeNames(
  people: readonly GraphPerson[],
  points: ReadonlyMap<string, GraphPoint>,
  graphWidth: number,
  widthOf: (name: string) => number,
): PlacedName[] {
  const pixels = (part: number) => (part * graphWidth) / 100;
  const boxAround = ({ x, y }: GraphPoint, radius: number): Box => ({
    left: pixels(x) - radius,
    right: pixels(x) + radius,
    top: pixels(y) - radius,
    bottom: pixels(y) + radius,
  });
  const me = boxAround({ x: 50, y: 50 }, 48);
  const takenBoxes = [me, ...[...points.values()].map((point) => boxAround(point, dotRadius))];
  const names: PlacedName[] = [];
  for (const person of byEvidence(people).slice(0, mostTried)) {
    if (names.length === mostNames) break;
    const dot = boxAround(points.get(person.id)!, dotRadius);
    const width = widthOf(person.name);
    const rectangles = {
      right: { ...dot, left: dot.right, right: dot.right + width },
      left: { ...dot, left: dot.left - width, right: dot.left },
    };
    const side = (['right', 'left'] as const).find(
      (each) =>
        rectangles[each].left >= 0 &&
        rectangles[each].right <= graphWidth &&
        !takenBoxes.some((box) => overlaps(box, rectangles[each])),
    );
    if (!side) continue;
    takenBoxes.push(rectangles[side]);
    names.push({ person, side });
  }
  return names;
}
