import type { ReactNode } from 'react';
import { Drawing, type DrawingProps } from './Drawing.tsx';

/** A set of icons: the SVG attributes that they share, and the drawing of each icon. */
export interface Glyphs<Kind extends string = string> {
  frame: DrawingProps;
  drawings: Readonly<Record<Kind, ReactNode>>;
}

interface GlyphProps {
  of: Glyphs;
  kind: string;
  size?: number;
}

/** Renders one icon of a set. The icon is empty if the set has no drawing for `kind`. */
export const Glyph = ({ of: { frame, drawings }, kind, size = frame.size }: GlyphProps) => (
  <Drawing {...frame} size={size}>
    {Object.hasOwn(drawings, kind) && drawings[kind]}
  </Drawing>
);
