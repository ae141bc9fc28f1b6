/** Repeats a part of a drawing in a circle around a point. */
export const around = (count: number, x: number, y: number, part: string): string =>
  Array.from(
    { length: count },
    (_, index) => `<g transform="rotate(${(360 / count) * index} ${x} ${y})">${part}</g>`,
  ).join('');

/** Returns a line drawing that is used as a mask. Its colour comes from the style sheet. */
export const stencil = (width: number, height: number, content: string, line = 1.6): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" preserveAspectRatio="none">
    <g fill="none" stroke="#000" stroke-width="${line}" stroke-linecap="round" stroke-linejoin="round">${content}</g>
  </svg>`;

/**
 * Returns the drawings for the four corners of a page. `content` is the upper left corner, and the others are mirrored.
 */
export const corners = (size: number, content: string): Record<string, string> => {
  const turned = (matrix: string) => stencil(size, size, `<g transform="${matrix}">${content}</g>`);
  return {
    'corner-tl': stencil(size, size, content),
    'corner-tr': turned(`matrix(-1 0 0 1 ${size} 0)`),
    'corner-bl': turned(`matrix(1 0 0 -1 0 ${size})`),
    'corner-br': turned(`matrix(-1 0 0 -1 ${size} ${size})`),
  };
};

/** Returns the drawings by their paths in a folder below `public/skins`. */
export const inFolder = (folder: string, drawings: Record<string, string>) =>
  Object.fromEntries(Object.entries(drawings).map(([name, svg]) => [`${folder}/${name}.svg`, svg]));
