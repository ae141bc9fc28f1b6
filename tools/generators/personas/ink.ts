/** All lines are drawn in it. */
export const ink = '#2c2838';

let shapes = 0;

interface Paint {
  color: string;
  /** Falls on the side that the light does not reach. */
  shade?: string;
  /** What is drawn on the shape and ends where it ends. */
  marks?: string;
  line?: number;
}

/** A coloured shape in an ink line that swells where the shadow is. */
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

/** The line around a thick line of that colour. */
export const around = (path: string, width: number, color: string, more = ''): string =>
  stroke(path, width, ink, `class="line limb" color="${color}" style="--width:${width}px" ${more}`);

/** A limb: a thick soft line in an ink line, which grows out of the body where it begins. */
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
