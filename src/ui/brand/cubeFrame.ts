import {
  hypercubeEdges,
  innerVertices,
  outerVertices,
  projectHypercube,
  type HypercubeEdge,
} from './hypercube.ts';

/** The CSS classes of the cube's layers, in the order in which the layers are painted. */
export const cubeLayerClasses = [
  'vl-promo-mark__mote vl-promo-mark__mote--far',
  'vl-promo-mark__mote vl-promo-mark__mote--near',
  'vl-promo-mark__shell',
  'vl-promo-mark__shell-node',
  'vl-promo-mark__link vl-promo-mark__link--far',
  'vl-promo-mark__core',
  'vl-promo-mark__core-node',
  'vl-promo-mark__link vl-promo-mark__link--near',
];

const motes = Array.from({ length: 13 }, (_, r) => ({
  radius: 20 + (((7 * r) % 13) / 13) * 24,
  angle: r * 2.3999632,
  speed: (r % 2 ? -1 : 1) * (0.021 + (r % 5) * 0.007),
  wobble: 1.5 + (r % 3) * 0.9,
  phase: 1.7 * r,
  near: r % 3 === 0,
}));
const nearMotes = motes.filter((mote) => mote.near);
const farMotes = motes.filter((mote) => !mote.near);

const edgesOf = (kind: HypercubeEdge['kind']) =>
  hypercubeEdges.filter((edge) => edge.kind === kind);
const [shell, core, links] = [edgesOf('inner'), edgesOf('outer'), edgesOf('link')];

/** Returns the path data of each layer at a time of the animation. */
export function cubeFrame(seconds: number): string[] {
  const circle = 2 * Math.PI * seconds;
  const points = projectHypercube(
    { xw: 0.12 * Math.sin(circle / 41), yz: 0.62 + circle / 54, xy: 0.3 + circle / 78 },
    { cam4: 2.45, cam3: 12, scale: 11.4 },
  );
  const depthOf = ({ a, b }: HypercubeEdge) => (points[a]!.depth + points[b]!.depth) / 2;
  const middle = links.reduce((sum, link) => sum + depthOf(link), 0) / links.length;

  const line = ({ a, b }: HypercubeEdge) =>
    `M${coordinates(points[a]!)}L${coordinates(points[b]!)}`;
  const lines = (edges: HypercubeEdge[]) => edges.map(line).join('');
  const nodes = (vertices: number[]) => vertices.map((vertex) => dot(points[vertex]!)).join('');
  const dust = (some: typeof motes) => some.map((mote) => dot(moteAt(mote, seconds))).join('');

  return [
    dust(farMotes),
    dust(nearMotes),
    lines(shell),
    nodes(innerVertices),
    lines(links.filter((link) => depthOf(link) < middle)),
    lines(core),
    nodes(outerVertices),
    lines(links.filter((link) => depthOf(link) >= middle)),
  ];
}

function moteAt(mote: (typeof motes)[number], seconds: number) {
  const distance = mote.radius + mote.wobble * Math.sin(0.32 * seconds + mote.phase);
  const angle = mote.angle + mote.speed * seconds;
  return { x: distance * Math.cos(angle), y: distance * Math.sin(angle) };
}

interface Place {
  x: number;
  y: number;
}

const hundredths = (value: number) => Math.round(value * 100) / 100;
const coordinates = ({ x, y }: Place) => `${hundredths(x)} ${hundredths(y)}`;

/** Draws a dot: a very short line whose round ends make it a circle. */
const dot = (at: Place) => `M${coordinates(at)}l.01 0`;
