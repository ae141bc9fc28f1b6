/*
 * Describes two icons as lists of SVG nodes: two bars for pause, one rounded triangle for play.
 */
import type { IconNodes } from '#ui/morph/icon.ts';

export const pauseShape: IconNodes = [
  ['rect', { x: 14, y: 3, width: 5, height: 18, rx: 1 }],
  ['rect', { x: 5, y: 3, width: 5, height: 18, rx: 1 }],
];

export const playShape: IconNodes = [
  ['path', { d: 'M5 7a2 2 0 0 1 3-1.73L20 10.27a2 2 0 0 1 0 3.46L8 18.73A2 2 0 0 1 5 17Z' }],
];
