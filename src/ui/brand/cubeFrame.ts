import {
  hypercubeEdges,
  innerVertices,
  outerVertices,
  projectHypercube,
  type HypercubeEdge,
} from './hypercube.ts';

/** A path of the drawing. */
export interface CubeLayer {
  className: string;
  data: string;
}

const goldenAngle = 2.3999632;

/** The dots that float around the cube. The golden angle between them spreads them evenly. */
const motes = Array.from({ length: 13 }, (_, r) => ({
  radius: 20 + (((7 * r) % 13) / 13) * 24,
  angle: r * goldenAngle,
  speed: (r % 2 ? -1 : 1) * (0.021 + (r % 5) * 0.007),
  wobble: 1.5 + (r % 3) * 0.9,
  phase: 1.7 * r,
  near: r % 3 === 0,
}));
const nearMotes = motes.filter((mote) => mote.near);
const farMotes = motes.filter((mote) => !mote.near);

const edgesOf = (kind: HypercubeEdge['kind']) =>
  hypercubeEdges.filter((edge) => edge.kind === kind);
// The inner cube is nearer to the camera on the fourth axis. So it is drawn larger, as a shell around the other one.
const [shell, core, links] = [edgesOf('inner'), edgesOf('outer'), edgesOf('link')];

/** Returns the layers at a time of the animation, in the order in which they are painted. */
export function cubeFrame(seconds: number): CubeLayer[] {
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
    { className: 'vl-promo-mark__mote vl-promo-mark__mote--far', data: dust(farMotes) },
    { className: 'vl-promo-mark__mote vl-promo-mark__mote--near', data: dust(nearMotes) },
    { className: 'vl-promo-mark__shell', data: lines(shell) },
    { className: 'vl-promo-mark__shell-node', data: nodes(innerVertices) },
    {
      className: 'vl-promo-mark__link vl-promo-mark__link--far',
      data: lines(links.filter((link) => depthOf(link) < middle)),
    },
    { className: 'vl-promo-mark__core', data: lines(core) },
    { className: 'vl-promo-mark__core-node', data: nodes(outerVertices) },
    {
      className: 'vl-promo-mark__link vl-promo-mark__link--near',
      data: lines(links.filter((link) => depthOf(link) >= middle)),
    },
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
