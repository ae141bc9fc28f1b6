export interface HypercubeRotation {
  xw: number;
  yz: number;
  xy: number;
}

export interface HypercubeCamera {
  /** The distance of the camera along the fourth axis. `cam3` is the distance along the third. */
  cam4?: number;
  cam3?: number;
  scale?: number;
}

export interface ProjectedPoint {
  x: number;
  y: number;
  /** A larger value is nearer to the camera. */
  depth: number;
}

export interface HypercubeEdge {
  a: number;
  b: number;
  kind: 'inner' | 'outer' | 'link';
}

const vertexNumbers = Array.from({ length: 16 }, (_, i) => i);
const axes = [1, 2, 4, 8];

/** The corners of a four-dimensional cube. Each bit of a corner's number is its position on one axis: x, y, z or w. */
export const hypercubeVertices = vertexNumbers.map((i) => axes.map((axis) => (i & axis ? 1 : -1)));

export const outerVertices = vertexNumbers.slice(0, 8);
export const innerVertices = vertexNumbers.slice(8);

export const hypercubeEdges: HypercubeEdge[] = vertexNumbers.flatMap((a) =>
  axes
    .filter((axis) => !(a & axis))
    .map((axis) => ({
      a,
      b: a | axis,
      kind: axis === 8 ? 'link' : a & 8 ? 'inner' : 'outer',
    })),
);

/** Rotates the cube and projects its corners onto the screen. The points have the same order as `hypercubeVertices`. */
export function projectHypercube(
  rotation: HypercubeRotation,
  { cam4 = 2.6, cam3 = 3.6, scale = 1 }: HypercubeCamera = {},
): ProjectedPoint[] {
  return hypercubeVertices.map((vertex) => {
    let [x, y, z, w] = vertex as [number, number, number, number];
    [x, w] = turned(x, w, rotation.xw);
    [y, z] = turned(y, z, rotation.yz);
    [x, y] = turned(x, y, rotation.xy);
    const fromFour = cam4 / (cam4 - w);
    const fromThree = cam3 / (cam3 - z * fromFour);
    const size = fromFour * fromThree;
    return { x: x * size * scale, y: y * size * scale, depth: size };
  });
}

function turned(first: number, second: number, angle: number): [number, number] {
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  return [first * cos - second * sin, first * sin + second * cos];
}
