import { clamp } from '#base/clamp.ts';
import type { GraphPerson, RelationTone } from './graphPerson.ts';

export interface GraphPoint {
  x: number;
  y: number;
}

interface GraphSector {
  type: string;
  tone: RelationTone;
  count: number;
  path: string;
}

export interface PeopleLayout {
  points: ReadonlyMap<string, GraphPoint>;
  /** One sector for each kind of relation. */
  sectors: GraphSector[];
  /** The radii of the rings. */
  tiers: readonly number[];
}

const turn = 2 * Math.PI;
const centre: GraphPoint = { x: 50, y: 50 };
const tiers = [24, 30, 36, 42];
/** People next to each other get rings that are far apart, so that there is more space between them. */
const ringOrder = [24, 36, 30, 42];
const wedgeRadius = 49;

/** The more evidence there is for a person, the closer this person is to the centre. */
const ringOf = ({ ev }: GraphPerson) => tiers[4 - clamp(ev.length, 1, 4)]!;

const pointAt = (angle: number, radius: number): GraphPoint => ({
  x: centre.x + radius * Math.cos(angle),
  y: centre.y + radius * Math.sin(angle),
});

const written = ({ x, y }: GraphPoint) =>
  `${Math.round(x * 100) / 100} ${Math.round(y * 100) / 100}`;

function spreadOverRings(members: readonly GraphPerson[]): GraphPerson[] {
  const rings = ringOrder.map((ring) => members.filter((member) => ringOf(member) === ring));
  const longest = Math.max(...rings.map(({ length }) => length));
  return Array.from({ length: longest }, (_, index) => rings.map((ring) => ring[index]))
    .flat()
    .filter((member) => member !== undefined);
}

function wedge(from: number, to: number): string {
  const long = to - from > Math.PI ? 1 : 0;
  const [start, end] = [from, to].map((angle) => written(pointAt(angle, wedgeRadius)));
  return `M${written(centre)}L${start}A${wedgeRadius} ${wedgeRadius} 0 ${long} 1 ${end}Z`;
}

/** Places people around the centre of a square of 100 × 100. Each kind of relation has its own sector. */
export function layoutPeopleGraph(people: readonly GraphPerson[]): PeopleLayout {
  const types = new Set(people.map(({ type }) => type));
  const groups = [...types].map((type) => people.filter((person) => person.type === type));
  const gap = Math.min(0.05 * turn, turn / (3 * Math.max(1, groups.length)));
  const share = turn - gap * groups.length;
  const points = new Map<string, GraphPoint>();
  let angle = -turn / 4 + gap / 2;

  const sectors = groups.map((members): GraphSector => {
    const { type, typeTone: tone } = members[0]!;
    const span = (share * members.length) / people.length;
    for (const [index, member] of spreadOverRings(members).entries()) {
      const memberAngle = angle + (span / members.length) * (index + 0.5);
      points.set(member.id, pointAt(memberAngle, ringOf(member)));
    }
    const path = wedge(angle - 0.35 * gap, angle + span + 0.35 * gap);
    angle += span + gap;
    return { type, tone, count: members.length, path };
  });
  return { points, sectors, tiers };
}

interface EdgeCurve {
  path: string;
  /** The middle of the curve, where its label is shown. */
  label: GraphPoint;
  /** The control point of the curve. */
  bend: GraphPoint;
}

/** Returns the curve between two people. The curve is bent away from the centre, where the user is. */
export function edgeCurve(from: GraphPoint, to: GraphPoint): EdgeCurve {
  const middle = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 };
  const away = { x: middle.x - centre.x, y: middle.y - centre.y };
  const length = Math.hypot(away.x, away.y) || 1;
  const bulge = Math.max(0.28 * Math.hypot(from.x - to.x, from.y - to.y), 12);
  const bend = {
    x: middle.x + (away.x / length) * bulge,
    y: middle.y + (away.y / length) * bulge,
  };
  return {
    path: `M${written(from)}Q${written(bend)} ${written(to)}`,
    label: { x: middle.x / 2 + bend.x / 2, y: middle.y / 2 + bend.y / 2 },
    bend,
  };
}

/** Returns the shortest distance between any two people. */
export function closestDistance(points: readonly GraphPoint[]): number {
  let closest = Infinity;
  for (const [index, { x, y }] of points.entries()) {
    for (let other = index + 1; other < points.length; other++) {
      const dx = x - points[other]!.x;
      const dy = y - points[other]!.y;
      closest = Math.min(closest, dx * dx + dy * dy);
    }
  }
  return Math.sqrt(closest);
}
