import type { SkinSlots } from '#ui/slots/slots.ts';
import { Glyph, type Glyphs } from './Glyph.tsx';

/** Draws the icon of a moment, in its usual size where its place asks for none. */
export const momentIcon = (usualSize: number, glyphs: Glyphs) =>
  function MomentIcon({ kind, size = usualSize }: SkinSlots['icon.momentType']) {
    return <Glyph of={glyphs} kind={kind} size={size} />;
  };
