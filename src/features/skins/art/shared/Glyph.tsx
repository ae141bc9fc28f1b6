import type { ReactNode } from 'react';
import { Drawing, type DrawingProps } from './Drawing.tsx';

/** A family of small drawings: the strokes that all of them share, and the drawing of each kind. */
export interface Glyphs<Kind extends string = string> {
  frame: DrawingProps;
  drawings: Readonly<Record<Kind, ReactNode>>;
}

interface GlyphProps {
  of: Glyphs;
  kind: string;
  size?: number;
}

/** One glyph of a family: an empty box for a kind that the skin doesn't draw. */
export const Glyph = ({ of: { frame, drawings }, kind, size = frame.size }: GlyphProps) => (
  <Drawing {...frame} size={size}>
    {Object.hasOwn(drawings, kind) && drawings[kind]}
  </Drawing>
);
