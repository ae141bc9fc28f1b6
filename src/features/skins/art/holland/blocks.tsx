import type { ReactNode } from 'react';
import { paint } from '../shared/paint.ts';

/** All colours that this skin uses. */
export const red = paint('--vl-danger');
export const blue = paint('--vl-accent');
export const yellow = paint('--dsj-action');
export const white = paint('--vl-panel');
export const black = paint('--vl-line');
/** The colour of the text beside an icon. */
export const ink = 'currentColor';

type Block = readonly [color: string, x: number, y: number, width: number, height: number];

/** Draws rectangles. Later rectangles cover earlier ones. */
export const blocks = (...laid: readonly Block[]): ReactNode =>
  laid.map(([fill, x, y, width, height], index) => (
    <rect key={index} x={x} y={y} width={width} height={height} fill={fill} />
  ));
