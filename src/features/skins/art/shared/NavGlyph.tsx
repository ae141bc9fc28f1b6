import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Glyph, type Glyphs } from './Glyph.tsx';
import type { NavItem } from './kinds.ts';

interface NavGlyphProps extends Omit<SkinSlots['nav.icon'], 'recording'> {
  className: string;
  of: Glyphs<NavItem>;
}

/** The glyph of a navigation entry, which the skin's styles mark while its page is open. */
export const NavGlyph = ({ className, of, item, active, variant }: NavGlyphProps) => (
  <span className={cn(className, active && 'is-active')} aria-hidden>
    <Glyph of={of} kind={item} size={variant === 'mobile' ? 19 : 20} />
  </span>
);
