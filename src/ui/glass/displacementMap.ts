import { lensMagnification, lensRefraction } from './constants.ts';

export type GlassShape = 'panel' | 'capsule' | 'ellipse' | 'lens';

export interface DisplacementMap {
  /**
   * For each pixel of the surface, red and green encode which pixel behind the surface is shown there. Blue is the
   * nearness to the edge.
   */
  pixels: Uint8ClampedArray<ArrayBuffer>;
  /**
   * The distance in pixels between the two extreme values of red or green. Shifts of more than half of it can't be
   * encoded.
   */
  scale: number;
}

/** Calculates how a glass surface of this size and shape distorts the content behind it. */
export function glassDisplacementMap(
  width: number,
  height: number,
  radius: number,
  shape: GlassShape = 'panel',
): DisplacementMap {
  return shape === 'ellipse'
    ? ellipseMap(width, height)
    : roundedMap(width, height, Math.min(radius, width / 2, height / 2), shape);
}

function ellipseMap(width: number, height: number): DisplacementMap {
  const scale = 0.36 * Math.max(width, height);
  return drawMap(width, height, scale, (x, y, write) => {
    // 0 in the middle, 1 at the edge.
    const distance = Math.sqrt((x / (width / 2)) ** 2 + (y / (height / 2)) ** 2);
    if (distance >= 1) return write(0, 0, 0);
    // Fade the distortion in over the first pixel from the edge.
    const fade = Math.min(1, ((1 - distance) * Math.min(width, height)) / 2);
    // The middle is magnified a little, and the surroundings of the edge much more.
    const magnification = (0.035 + 0.12 * distance ** 6) * fade;
    write(x * magnification, y * magnification, 0);
  });
}

function roundedMap(
  width: number,
  height: number,
  radius: number,
  shape: 'panel' | 'capsule' | 'lens',
): DisplacementMap {
  const isLens = shape === 'lens';
  /** The width of the distorted area along the edge. */
  const band = Math.min(24, radius, height / 3, width / 3);
  const strength = isLens ? lensRefraction : 2;
  const magnification = isLens ? lensMagnification : 0;
  const scale = isLens
    ? 2 * (strength * band + (magnification * Math.max(width, height)) / 2) + 2
    : 6 * band;

  return drawMap(width, height, scale, (x, y, write) => {
    // How far the pixel lies beyond the centres of the rounded corners. Both values are positive only in a corner. A
    // capsule isn't distorted at its left and right ends.
    const beyondX = shape === 'capsule' ? -Infinity : Math.abs(x) - (width / 2 - radius);
    const beyondY = Math.abs(y) - (height / 2 - radius);
    // Most pixels of a large panel are in the middle, where nothing is distorted, so skip the calculation for them.
    if (!isLens && beyondX <= 0 && beyondY <= 0) return write(0, 0, 0);
    const cornerX = Math.max(beyondX, 0);
    const cornerY = Math.max(beyondY, 0);
    const corner = Math.sqrt(cornerX * cornerX + cornerY * cornerY);
    const depth = radius - corner - Math.min(Math.max(beyondX, beyondY), 0);

    const inward = Math.min(Math.max(depth / band, 0), 1);
    const push = strength * band * (1 - inward) ** 2;
    const normalX = corner > 0 ? cornerX / corner : beyondX > beyondY ? 1 : 0;
    const normalY = corner > 0 ? cornerY / corner : 1 - normalX;
    write(
      Math.sign(x) * normalX * push + x * magnification,
      Math.sign(y) * normalY * push + y * magnification,
      1 - inward,
    );
  });
}

type WritePixel = (shiftX: number, shiftY: number, rim: number) => void;

/** Calls `draw` for each pixel with its position relative to the middle. */
function drawMap(
  width: number,
  height: number,
  scale: number,
  draw: (x: number, y: number, write: WritePixel) => void,
): DisplacementMap {
  const pixels = new Uint8ClampedArray(width * height * 4);
  let at = 0;
  const write: WritePixel = (shiftX, shiftY, rim) => {
    pixels[at++] = 255 * (0.5 - shiftX / scale);
    pixels[at++] = 255 * (0.5 - shiftY / scale);
    pixels[at++] = 255 * rim;
    pixels[at++] = 255;
  };
  for (let row = 0; row < height; row++)
    for (let column = 0; column < width; column++)
      draw(column + 0.5 - width / 2, row + 0.5 - height / 2, write);
  return { pixels, scale };
}
