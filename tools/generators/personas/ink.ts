/** The colour of all lines. */
export const ink = '#2c2838';

let shapes = 0;

interface Paint {
  color: string;
  /** The colour of the side that is in the shadow. */
  shade?: string;
  /** Details that are drawn on the shape, and cut off at its edge. */
  marks?: string;
  line?: number;
}

/** Draws a coloured shape, with an outline that is thicker on the shadow side. */
export function shape(path: string, { color, shade, marks = '', line = 9 }: Paint): string {
  shapes += 1;
  const id = `shape${shapes}`;
  const lit = shade
    ? `<path d="${path}" fill="${shade}"/><path d="${path}" fill="${color}" transform="translate(-9 -11)"/>`
    : `<path d="${path}" fill="${color}"/>`;
  return (
    `<clipPath id="${id}"><path d="${path}"/></clipPath>` +
    `<path class="line" color="${color}" d="${path}" fill="${ink}" stroke="${ink}" stroke-width="${line}" stroke-linejoin="round" transform="translate(1 1.8)"/>` +
    `<g clip-path="url(#${id})">${lit}${marks}</g>`
  );
}

export const fill = (path: string, color: string, more = ''): string =>
  `<path d="${path}" fill="${color}" ${more}/>`;

export const stroke = (path: string, width: number, color = ink, more = ''): string =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;

/** Draws the outline of a thick line that has this colour. */
export const around = (path: string, width: number, color: string, more = ''): string =>
  stroke(path, width, ink, `class="line limb" color="${color}" style="--width:${width}px" ${more}`);

/** Draws an arm, a leg or a tail: a thick line with an outline, which is open where the limb joins the body. */
export function limb(path: string, width: number, color: string): string {
  const [, x, y] = /^M(-?\d+) (-?\d+)/.exec(path)!.map(Number);
  return (
    around(path, width + 9, color, 'transform="translate(1 1.8)"') +
    stroke(path, width, color) +
    `<circle cx="${x! * 0.93}" cy="${y! + 2}" r="${width / 2 + 4}" fill="${color}"/>`
  );
}

export const moved = (drawing: string, x: number, y: number, turn = 0, size = 1): string =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size})">${drawing}</g>`;

export const flipped = (drawing: string): string => `<g transform="scale(-1 1)">${drawing}</g>`;

export const pair = (drawing: string): string => drawing + flipped(drawing);
