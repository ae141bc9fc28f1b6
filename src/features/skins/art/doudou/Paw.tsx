/*
 * Draws the paw as one path; attributes come last, so callers can override its colours.
 */
import type { SVGAttributes } from 'react';
import { pawShape } from '#ui/styles/palettes/pawShape.ts';

export const Paw = (attributes: SVGAttributes<SVGPathElement>) => (
  <path d={pawShape} fill="currentColor" stroke="none" {...attributes} />
);
