import type { SkinSlots } from '#ui/slots/slots.ts';
import { Glyph, type Glyphs } from './Glyph.tsx';

/** Creates the component that draws the icon of a moment. `usualSize` applies if the caller sets no size. */
export const momentIcon = (usualSize: number, glyphs: Glyphs) =>
  function MomentIcon({ kind, size = usualSize }: SkinSlots['icon.momentType']) {
    return <Glyph of={glyphs} kind={kind} size={size} />;
  };
