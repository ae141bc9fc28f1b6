/*
 * Turns a measured drawing into an SVG element, with one group per layer and a nested group for
 * each set of lines that shares a clip. Gradients and clip paths are collected while the groups
 * are built, so `defs` has to be assembled last.
 */
import { randomUuid } from '#base/random.ts';
import type { TreeDrawing } from './treeLines.ts';

type Attributes = Record<string, string | number>;

function node(name: string, attributes: Attributes, ...children: Element[]): SVGElement {
  const element = document.createElementNS('http://www.w3.org/2000/svg', name);
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, String(value));
  element.append(...children);
  return element;
}

/** Returns the lines of a tree as an SVG, which is sharp at every size. */
export function treeSvg({ width, height, lineWidth, layers }: TreeDrawing): SVGElement {
  // Ids are shared by the whole document, so a random prefix keeps two trees on one page from
  // using each other's gradients.
  const name = `tree-${randomUuid()}`;
  const definitions: SVGElement[] = [];
  const define = (kind: string, attributes: Attributes, ...children: Element[]): string => {
    // The list's length numbers the ids. If the trunk's fade gets 0, the first clip of the rows
    // gets 1 and the fade inside it 2.
    const id = `${name}-${definitions.length}`;
    definitions.push(node(kind, { id, ...attributes }, ...children));
    return `url(#${id})`;
  };
  // Opacity belongs to the layer's group, not to each path, so overlapping lines don't add up.
  const drawn = layers.map(({ alpha, groups }) =>
    node(
      'g',
      { opacity: alpha, fill: 'none', 'stroke-width': lineWidth, 'stroke-linejoin': 'round' },
      ...groups.map(({ lines, clip }) =>
        node(
          'g',
          clip ? { 'clip-path': define('clipPath', {}, node('rect', { ...clip })) } : {},
          ...lines.map(({ path, color, fade }) => {
            const stop = { 'stop-color': `rgb(${color})` };
            // The gradient uses the drawing's own coordinates, because a vertical line has a
            // bounding box without width, to which a gradient can't be fitted.
            const stroke = fade
              ? define(
                  'linearGradient',
                  { gradientUnits: 'userSpaceOnUse', x1: 0, x2: 0, y1: fade[0], y2: fade[1] },
                  node('stop', { ...stop, offset: 0, 'stop-opacity': 0 }),
                  node('stop', { ...stop, offset: 1 }),
                )
              : `rgb(${color})`;
            return node('path', { d: path, stroke });
          }),
        ),
      ),
    ),
  );
  const box = { width, height, viewBox: `0 0 ${width} ${height}`, 'aria-hidden': 'true' };
  return node('svg', box, node('defs', {}, ...definitions), ...drawn);
}
